#pragma once

#include "core/pools/ePooledObjects.h"
#include "gamedata/InventoryItemBase.h"

class SceneObject;
class Table;

/// A style of tables. Its tables are lent from a pool of their own.
class TableItem final : public InventoryItemBase {
public:
    /// None when the pool gives none.
    Ref<Table> GetTable() const;
    void ReturnTable(SceneObject& tableObject) const;

private:
    ePooledObjects _prefabPool = ePooledObjects::TABLE_1;

    FIELDS(InventoryItemBase, _prefabPool)
};
