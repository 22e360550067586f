#pragma once

#include <vector>

#include "platform/input/Pointers.h"
#include "platform/render/CameraView.h"

class Canvas;
class Painter;
class UiRect;

/// All canvases together: what lies under a touch, and their painting.
class Interface {
public:
    /// Between the painter's Begin and End, after the world was drawn.
    static void Paint(Painter& painter);
    /// How the world is seen, for canvases that stand in it. Set by the camera in use whenever it has moved.
    static void SetWorldView(const CameraView& view);
    static const CameraView& WorldView();

    /// The topmost element at a point of the window, in pixels from the lower left corner.
    static HitTester::Hits HitTest(Vec2 position);

private:
    friend class Canvas;
    struct State;
    struct Steps;
    struct Search;

    static State& Current();
    static void Add(Canvas& canvas);
    static void Remove(Canvas& canvas);
    static void FollowScreen();
    static void FollowInput();
    static void Layout();
    static void FitWithoutFrame();

    static bool IsSheet(const Canvas& canvas);
    static const std::vector<Canvas*>& SortedSheets();
    static const std::vector<const UiRect*>* PathTo(const Canvas& canvas);
    static void PaintSheet(Painter& painter, const Canvas& canvas);
    static void PaintTree(Painter& painter, const UiRect& rect, const Mat4& matrix, float alpha);
    static const UiRect* Seek(Search& search, const UiRect& rect, const Mat4& matrix);
};
