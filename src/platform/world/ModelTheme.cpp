/*
 * Redirects model names to the folder of the theme in use. Enabling a theme collects the names of
 * the .json files in its folder; Resolve then puts the folder before a listed name and returns
 * others unchanged.
 */
#include "platform/world/ModelTheme.h"

#include <filesystem>

#include "platform/base/Log.h"
#include "platform/io/Files.h"
#include "platform/object/Registration.h"
#include "platform/world/WorldView.h"

REGISTER(ModelTheme)

std::string ModelTheme::Resolve(const std::string& model) {
    const Ref<ModelTheme> theme = _inUse;
    return theme && theme->_models.contains(model) ? theme->_folder + "/" + model : model;
}

void ModelTheme::OnEnable() {
    Component::OnEnable();
    std::error_code error;
    // With an error code, a missing folder gives an empty loop instead of an exception.
    for (const auto& file : std::filesystem::directory_iterator(Files::DataFolder() / "models" / _folder, error)) {
        if (file.path().extension() == ".json") _models.insert(file.path().stem().string());
    }
    if (error) Log::Error("No such folder of models", "models/" + _folder);
    _inUse = this;
    WorldView::OnThemeChanged();
}

void ModelTheme::OnDisable() {
    // Another theme may have taken over since; that one has to stay in use.
    if (_inUse->Get() == this) {
        _inUse = Ref<ModelTheme>();
        WorldView::OnThemeChanged();
    }
    Component::OnDisable();
}
