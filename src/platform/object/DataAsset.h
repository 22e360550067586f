#pragma once

#include <string>

#include "platform/object/ClassRegistry.h"
#include "platform/object/Ref.h"

/// Named data read from a file: balancing values, menus, colours. The same object in every scene for the whole run.
class DataAsset : public Referable {
public:
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }

    /// Once, when all its fields are in place, before anyone else gets it.
    virtual void OnLoaded() {}

    FIELDS_ROOT()

private:
    std::string _name;
};
