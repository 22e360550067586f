/*
 * Drives the café camera with fed touch and wheel events and checks where its rig and its field of
 * view end up. Each event is followed by a frame, as the controller works on input frame by frame.
 * Dragging, pinching, gliding and the opening pan share one controller, so the tests care most
 * about what one of them leaves behind for the next. The last test covers the separate camera
 * blend and the projection onto a plane.
 */
#include <gmock/gmock.h>

#include "flow/camera/CameraBlend.h"
#include "flow/camera/CameraController.h"
#include "flow/camera/CameraUtils.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/scene/Resources.h"
#include "platform/world/Camera.h"
#include "tests/support/TestDevice.h"

namespace {
using Kind = DisplayEvent::Kind;

class CameraTest : public testing::Test {
protected:
    CameraTest() {
        // The screen size is set before the camera is made, so that all pixel distances below
        // refer to 540 by 960.
        Screen::Set({540, 960});
        controller = SceneObject::Copy(*Resources::Template("cafe-camera")).Get<CameraController>();
        camera = controller->_pCamera();
    }
    void Touch(Kind kind, Vec2 place, int finger = 1) {
        // One frame of 0.02 seconds for each event also gives a drag its speed, which decides how
        // far it slides on.
        Input::Feed({.kind = kind, .pointer = finger, .position = place});
        app.Frame(0.02);
    }
    /// Leaves the finger down.
    void Drag(Vec2 from, Vec2 step, int frames) {
        Touch(Kind::POINTER_DOWN, from);
        // Places are reckoned from the start and not from the last move, so the finger ends at
        // step times frames.
        for (int i = 1; i <= frames; ++i) Touch(Kind::POINTER_MOVE, from + step * static_cast<float>(i));
    }
    void PinchIn(float pixels) {
        // The fingers start 800 pixels apart, and the second one moves towards the first by the
        // given amount. Both stay down until LiftBoth.
        Touch(Kind::POINTER_DOWN, {270, 100}, 1);
        Touch(Kind::POINTER_DOWN, {270, 900}, 2);
        Touch(Kind::POINTER_MOVE, {270, 900 - pixels}, 2);
    }
    void LiftBoth() {
        Touch(Kind::POINTER_UP, {270, 100}, 1);
        Touch(Kind::POINTER_UP, {270, 100}, 2);
    }
    Vec3 Rig() const { return controller->_pCameraRigPosition(); }

    // Members are built in this order and destroyed in reverse, so the app is there before the
    // camera is copied and outlasts the references to it.
    TestDevice device;
    LogCapture log;
    App app;
    Ref<CameraController> controller;
    Ref<Camera> camera;
};

TEST_F(CameraTest, AShortTouchIsNoDragALongOneSlidesOnWithinTheBounds) {
    const Vec3 start = Rig();
    // Four steps of 2 make 8 pixels, which still counts as a tap. The 60 pixels further down are a
    // drag.
    Drag({270, 480}, {2, 0}, 4);
    EXPECT_FALSE(controller->_pIsDragging());
    Touch(Kind::POINTER_UP, {278, 480});
    EXPECT_EQ(Rig(), start);

    Drag({400, 480}, {-4, 0}, 15);
    EXPECT_TRUE(controller->_pIsDragging());
    Touch(Kind::POINTER_UP, {340, 480});
    EXPECT_FALSE(controller->_pIsDragging());
    const float released = Rig().x;
    // The finger went left and the rig goes right, as if the ground were pulled along.
    EXPECT_GT(released, start.x);
    app.RunFor(0.2, 0.02);
    EXPECT_GT(Rig().x, released);

    Drag({540, 480}, {-20, 0}, 27);
    Touch(Kind::POINTER_UP, {0, 480});
    app.RunFor(5, 0.02);
    // Swept across the full width, the rig would slide past the edge of the café; 7 is where it is
    // held.
    EXPECT_FLOAT_EQ(Rig().x, 7);
}

TEST_F(CameraTest, ZoomsByPinchAndWheelWithinItsLimits) {
    PinchIn(100);
    // 100 pixels widen the view from 32 to 37 degrees, so a pixel is worth 0.05.
    EXPECT_FLOAT_EQ(camera->FieldOfView(), 37);
    Touch(Kind::POINTER_MOVE, {270, 101}, 2);
    // 799 pixels would make 32 + 39.95, about 72 degrees, which is cut to the limit of 60. The
    // wheel below meets the lower limit of 20.
    EXPECT_FLOAT_EQ(camera->FieldOfView(), 60);
    LiftBoth();
    Input::Feed({.kind = Kind::WHEEL, .wheel = 100});
    app.Frame(0.02);
    EXPECT_FLOAT_EQ(camera->FieldOfView(), 20);
    controller->ResetZoom();
    app.RunFor(1.1);
    EXPECT_FLOAT_EQ(camera->FieldOfView(), 32);
}

TEST_F(CameraTest, StandsStillAfterAPinchThatBeganAsADrag) {
    Drag({400, 480}, {-4, 0}, 15);
    Touch(Kind::POINTER_DOWN, {270, 900}, 2);
    Touch(Kind::POINTER_MOVE, {270, 800}, 2);
    // Noted while both fingers are down. The speed of the drag before the pinch must not be let
    // loose when they are lifted.
    const Vec3 pinched = Rig();
    Touch(Kind::POINTER_UP, {270, 800}, 2);
    Touch(Kind::POINTER_UP, {340, 480}, 1);
    app.RunFor(1, 0.02);
    EXPECT_EQ(Rig(), pinched);
}

TEST_F(CameraTest, TapsWorkAgainWhenControlIsTakenAwayInMidPinch) {
    PinchIn(100);
    app.Frame(0.02);
    EXPECT_FALSE(CameraController::_pCanTapTiles());
    // Control goes in the middle of the pinch, so its normal end is not handled. The pinch has to
    // be closed and the tap gate opened without it.
    CameraController::_pCanPanAndZoom(false);
    LiftBoth();
    app.RunFor(0.2);
    EXPECT_TRUE(CameraController::_pCanTapTiles());
    EXPECT_FALSE(controller->_pIsZooming());

    CameraController::_pCanTapTiles(false);
    CameraController::_pCanPanAndZoom(true);
    app.RunFor(0.2);
    EXPECT_FALSE(CameraController::_pCanTapTiles()) << "an overlay holds the gate shut";
}

TEST_F(CameraTest, GlidesAndTakesNoInputDuringItsOpeningPan) {
    int arrivals = 0;
    const Callback<> arrive(*controller, [&] { ++arrivals; });
    controller->AutoMoveCamera(Rig() + UP, arrive);
    // The target differs in height alone, which the move ignores. It has arrived already, and the
    // callback comes at once, without a frame.
    EXPECT_EQ(arrivals, 1);
    controller->AutoMoveCamera({2, 0, 3}, arrive);
    app.RunFor(1.1);
    EXPECT_EQ(arrivals, 2);
    // The rig keeps its own height of 15 and takes only x and z from the target.
    EXPECT_EQ(Rig(), Vec3(2, 15, 3));

    controller->_pCameraPanAnimation()->Play();
    PinchIn(100);
    // The pinch falls into the running pan and leaves the view at 32 degrees.
    EXPECT_FLOAT_EQ(camera->FieldOfView(), 32);
    app.RunFor(4);
    EXPECT_EQ(Rig().z, controller->_pCameraResetPosition().z) << "the pan ends in the first picture";
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(CameraTest, ABlendEndsOnItsTarget) {
    TovixEngine::CameraState target = *camera;
    target._pPosition({4, 10, -10});
    int ends = 0;
    TovixEngine::CameraBlend blend(*camera, *camera, target, 1, Easing::EaseType::Linear, {*camera, [&] { ++ends; }});
    for (int i = 0; i < 4; ++i) blend.Update(0.4f);
    // Four steps of 0.4 make 1.6 for a blend of 1 second. The end is reached in the third step and
    // reported again in the fourth.
    EXPECT_EQ(ends, 2);
    Vec3 seen;
    ASSERT_TRUE(TovixEngine::CameraUtils::ViewToWorldPositionOnPlane(camera, {0.5f, 0.5f}, {}, seen));
    // From a height of 10 the centre of the view meets the ground 10 further on, which takes the
    // camera at z -10 to z 0.
    EXPECT_LT(glm::distance(seen, Vec3(4, 0, 0)), 1e-3f);
    // The view does not meet this plane, and the result is false instead of a point behind the
    // camera.
    EXPECT_FALSE(TovixEngine::CameraUtils::ViewToWorldPositionOnPlane(camera, {0.5f, 0.5f}, {UP, -50}, seen));
}
}  // namespace
