#include "app/Stage.h"

#include <epoxy/gl.h>
#include <malloc.h>

#include <cstdlib>

#include "cafe/CafeController.h"
#include "flow/map/MapController.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/render/Display.h"
#include "platform/render/StillPicture.h"
#include "platform/scene/Scenes.h"
#include "platform/services/AdvertBanner.h"
#include "platform/services/ModalPage.h"
#include "platform/services/PageTexts.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/Interface.h"
#include "platform/ui/paint/Painter.h"
#include "platform/world/WorldView.h"
#include "ui/localisation/LocalisationFacade.h"

namespace {
/// Left to itself, the C library would keep the tens of megabytes in which tunes and models were made.
void ReturnLargeBlocksWhenFreed() {
    constexpr int LARGE_BYTES = 2 << 20;
    mallopt(M_MMAP_THRESHOLD, LARGE_BYTES);
    mallopt(M_TRIM_THRESHOLD, LARGE_BYTES);
}

/// Each scene has models of its own. What the last one took goes back to the system, and those of later scenes are
/// built while the player is busy with this one.
void ChangeModels(const std::string&) {
    WorldView::UnloadUnusedModels();
    malloc_trim(0);
    if (PlayerScript::IsPlayerPresent()) WorldView::Models().FillCache();
}
}  // namespace

Stage::Stage(App& app, const Options& options) : _app(app) {
    ReturnLargeBlocksWhenFreed();
    PageTexts::UseSource([](std::string_view key) { return LocalisationFacade::Instance()->GetString(key); });
    Display::Options wanted{.title = "Café",
                            .width = options.width,
                            .height = options.height,
                            .isSizeWanted = options.isSizeWanted,
                            .isOffscreen = options.isOffscreen,
                            .onLost = [&app] { std::_Exit(app.SaveForQuit() ? 0 : 1); }};
    _display = Display::Open(wanted);
    Screen::Set(_display ? Vec2(_display->Width(), _display->Height()) : Vec2(options.width, options.height));
    _firstSize = Screen::Size();
    if (!_display) return;
    PlayerScript::SetPlayerPresent(!wanted.isOffscreen);
    _painter = std::make_unique<Painter>();
    WorldView::Open();
    Scenes::_OnActiveSceneChanged().Add<&ChangeModels>();
    KeepPictureOfLeftScene();
    _app.On(App::Phase::DRAW, [this] {
        if (_app.IsFrameDrawn()) Draw();
    });
}

Stage::~Stage() {
    Scenes::_OnActiveSceneChanged().Remove<&ChangeModels>();
    WorldView::Close();
    _leftScene.reset();
    _painter.reset();
}

void Stage::KeepPictureOfLeftScene() {
    _leftScene = std::make_shared<StillPicture>();
    // What the window shows cannot be read any more, so it is drawn once again: nobody else has heard of the exit yet.
    const auto keepPicture = [this] {
        Draw();
        _leftScene->Take(_display->Width(), _display->Height());
    };
    CafeController::_OnExitCafe->Add(*_leftScene, [keepPicture](GameDefines::ECafe) { keepPicture(); });
    MapController::_OnExitMap->Add(*_leftScene, keepPicture);
    Scenes::_OnActiveSceneChanged().Add(*_leftScene, [this](const std::string&) { _leftScene->Drop(); });
}

void Stage::TakeEvents(TouchScript& record, double time) {
    if (!_display) return;
    if (const auto size = Screen::TakeRequestedSize())
        _display->Resize(static_cast<int>(size->x), static_cast<int>(size->y));
    for (DisplayEvent& event : _display->TakeEvents()) {
        switch (event.kind) {
            case DisplayEvent::Kind::QUIT:
                _app.Quit();
                break;
            case DisplayEvent::Kind::TO_BACKGROUND:
                _app.SetPaused(true);
                break;
            case DisplayEvent::Kind::TO_FOREGROUND:
                _app.SetPaused(false);
                break;
            case DisplayEvent::Kind::FOCUS_LOST:
            case DisplayEvent::Kind::FOCUS_GAINED:
                _app.SetFocus(event.kind == DisplayEvent::Kind::FOCUS_GAINED);
                break;
            default:
                Input::Feed(event);
                event.position *= _firstSize / Vec2(_display->Width(), _display->Height());
                record.Record(event, time);
                break;
        }
    }
    Screen::Set(Vec2(_display->Width(), _display->Height()));
    _display->ShowKeyboard(Input::IsTextWanted());
}

void Stage::SetDrawing(bool isDrawing) { _app.SetFrameDrawn(isDrawing); }

void Stage::Draw() {
    const int width = _display->Width(), height = _display->Height();
    const int modelsBuilt = WorldView::Models().BuiltCount();
    if (!_leftScene->Draw(width, height) && !WorldView::Draw()) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, width, height);
        glClearColor(0.93f, 0.85f, 0.74f, 1);  // the colour of a café's wall, until there is one
        glClear(GL_COLOR_BUFFER_BIT);
    }
    _painter->Begin(width, height, WorldView::DepthTexture());
    Interface::Paint(*_painter);
    AdvertBanner::Paint(*_painter);
    ModalPage::Paint(*_painter);
    _painter->End();
    if (WorldView::Models().BuiltCount() != modelsBuilt) malloc_trim(0);
}

void Stage::Present(bool waitForDisplay) {
    if (!_display || !_app.IsFrameDrawn()) return;
    if (_app.IsModalOpen()) Draw();  // no frame of the game does
    _display->Present(waitForDisplay);
}

int Stage::DrawCalls() const {
    return _painter ? WorldView::LastPicture().drawCalls + _painter->LastFrame().drawCalls : 0;
}

bool Stage::Shoot(const std::string& file) {
    if (!_display) {
        Log::Error("There is no picture: nothing can be drawn here");
        return false;
    }
    WorldView::SetQuality({});  // one picture may take its time
    Draw();
    return _display->Read().WritePng(file);
}
