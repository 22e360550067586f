#include "platform/ui/SortingLayers.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

REGISTER(SortingLayers)

int SortingLayers::PlaceOf(const std::string& name) {
    if (name == "Default") return 0;
    const Ref<SortingLayers> layers = Resources::Asset<SortingLayers>("sorting-layers");
    if (layers) {
        const auto found = std::find(layers->_names.begin(), layers->_names.end(), name);
        const auto standard = std::find(layers->_names.begin(), layers->_names.end(), "Default");
        if (found != layers->_names.end())
            return static_cast<int>(found - (standard == layers->_names.end() ? layers->_names.begin() : standard));
    }
    Log::Error("There is no sorting layer \"" + name + "\"", "sorting-layers");
    return 0;
}
