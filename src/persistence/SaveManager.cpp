/*
 * Deletes the game's saved values before telling listeners they are gone.
 */
#include "persistence/SaveManager.h"

void SaveManager::DeleteAllData() {
    Facade::DeleteAll();
    _OnDeleteSave->Raise();
}
