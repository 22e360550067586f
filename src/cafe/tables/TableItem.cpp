/*
 * Lends tables from the style's pool and takes them back; both ways use the same _prefabPool, so a
 * table returns through its own style.
 */
#include "cafe/tables/TableItem.h"

#include "cafe/tables/Table.h"
#include "core/pools/ObjectPoolProject.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(TableItem)

Ref<Table> TableItem::GetTable() const {
    const Ref<SceneObject> lent = ObjectPoolProject::GetObjectFromPool(_prefabPool);
    return lent ? lent->Get<Table>() : Ref<Table>();
}

void TableItem::ReturnTable(SceneObject& tableObject) const {
    ObjectPoolProject::ReturnObjectToPool(_prefabPool, tableObject);
}
