#include "services/lifecycle/ProjectSessionFacade.h"

#include "gamedata/GlobalDefines.h"
#include "online/InternetTime.h"
#include "persistence/SaveManager.h"
#include "persistence/SavedCount.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/lifecycle/SessionFacade.h"

using TovixEngine::InternetTime;
using TovixEngine::SessionFacade;

REGISTER(ProjectSessionFacade)

void ProjectSessionFacade::Init() {
    SessionFacade::_OnBeginSession->Add<&ProjectSessionFacade::OnSessionBegin>(*this);
    _numSessions = LoadSavedCount(GlobalDefines::SK_NUM_SESSIONS);
    if (SessionFacade::_pHasAlreadyBegunNewSession()) OnSessionBegin();
    Load();
    OnApplicationPauseManager::RegisterOnPauseCallBack<&ProjectSessionFacade::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&ProjectSessionFacade::Save>(*this);
    OnApplicationPauseManager::RegisterOnResumeCallBack<&ProjectSessionFacade::Load>(*this);
    SaveManager::_OnDeleteSave->Add<&ProjectSessionFacade::OnDeleteSave>(*this);
}

void ProjectSessionFacade::OnSessionBegin() { SaveManager::SaveField(GlobalDefines::SK_NUM_SESSIONS, ++*_numSessions); }

void ProjectSessionFacade::InitConsecutiveDaysPlayedTimeStamp() {
    _consecutiveDaysPlayedTimeStamp = InternetTime::_pFallbackNow();
    Save();
}

void ProjectSessionFacade::Load() {
    if (SaveManager::HasKey(SK_TIME_STAMP)) {
        _consecutiveDaysPlayedTimeStamp = SaveManager::LoadField<DateTime>(SK_TIME_STAMP);
    } else {
        InitConsecutiveDaysPlayedTimeStamp();
    }
    if (SaveManager::HasKey(SK_NUM_DAYS)) _totalNumConsecutiveDaysPlayed = LoadSavedCount(SK_NUM_DAYS);
}

void ProjectSessionFacade::Save() {
    SaveManager::SaveField(SK_TIME_STAMP, _consecutiveDaysPlayedTimeStamp);
    SaveManager::SaveField(SK_NUM_DAYS, _totalNumConsecutiveDaysPlayed);
}

void ProjectSessionFacade::OnDeleteSave() {
    _numSessions = 0;
    _totalNumConsecutiveDaysPlayed = 0;
    _consecutiveDaysPlayedTimeStamp = InternetTime::_pFallbackNow();
}

void ProjectSessionFacade::OnUpdate() {
    Component::OnUpdate();
    if (_pInitialisationState() != InitialisationState::FINISHED) return;

    const double days = (InternetTime::_pFallbackNow() - _consecutiveDaysPlayedTimeStamp.Date()).TotalDays();
    if (days > 2) {
        _totalNumConsecutiveDaysPlayed = 0;
    } else if (days > 1) {
        ++_totalNumConsecutiveDaysPlayed;
    } else if (days < -1) {
        // Further back than a change of time zone explains. No day would count until the clock had caught up.
        Log::Warning("[ProjectSessionFacade] The clock was set back: days are counted from today");
    } else {
        return;
    }
    InitConsecutiveDaysPlayedTimeStamp();
}
