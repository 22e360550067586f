/*
 * Times the work of the interface on a list of a hundred cards: a frame without changes, a frame
 * with a new layout, a hit test and the painting. Cards owns the App, builds the list in its
 * constructor and plays one frame, so the loops begin after that first frame. The benchmarks make
 * their own Cards and share nothing.
 */
#include <benchmark/benchmark.h>

#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"
#include "platform/render/Display.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ColumnLayout.h"
#include "platform/ui/Image.h"
#include "platform/ui/Interface.h"
#include "platform/ui/RichText.h"
#include "platform/ui/paint/Painter.h"

namespace {

/// A hundred cards in a list, five elements each.
class Cards {
public:
    Cards() {
        SceneObject& canvas = SceneObject::Make("Canvas");
        canvas.Add<Canvas>();
        SceneObject& list = SceneObject::Make("List", &canvas);
        list.Add<ColumnLayout>().Rectangle().Fill();
        for (int i = 0; i < 100; ++i) {
            SceneObject& card = SceneObject::Make("Card", &list);
            // Keeps the first card, whose height FrameWithANewLayout changes. The local card hides
            // the member here, hence the this.
            if (!this->card) this->card = UiRect::Of(card);
            Part<Image>(card, {1000, 19}).SetSprite(Sprite::Named("card"));
            Part<Image>(SceneObject::Make("Picture", &card), {60, 60}).SetSprite(Sprite::Named("coin"));
            Part<RichText>(SceneObject::Make("Name", &card), {300, 60}).SetText("Golden bun");
            SceneObject& button = SceneObject::Make("Buy", &card);
            Part<Image>(button, {200, 100}).SetSprite(Sprite::Named("button honey"));
            button.Add<Button>();
            Part<RichText>(SceneObject::Make("Price", &button), {180, 60}).SetText("18,400");
        }
        app.Frame(0.02);
    }

    // Declared before the Ref, so it is destroyed after it.
    App app;
    Ref<UiRect> card;

private:
    template <class T>
    static T& Part(SceneObject& object, Vec2 size) {
        // The size is set on the object's UiRect, and the new component is returned so that the
        // caller can go on to set its sprite or text.
        UiRect::Of(object).SetSize(size);
        return object.Add<T>();
    }
};

void StillFrame(benchmark::State& state) {
    Cards cards;
    for (auto _ : state) cards.app.Frame(0.02);
}
BENCHMARK(StillFrame)->Unit(benchmark::kMicrosecond);

/// One row grows, so all have to move.
void FrameWithANewLayout(benchmark::State& state) {
    Cards cards;
    int number = 0;
    for (auto _ : state) {
        // Gives 21, 20, 21 and so on after the 19 it was built with, so the height differs from
        // the frame before in every iteration.
        cards.card->SetHeight(20 + static_cast<float>(++number % 2));
        cards.card->AskForLayout();
        cards.app.Frame(0.02);
    }
}
BENCHMARK(FrameWithANewLayout)->Unit(benchmark::kMicrosecond);

void PressInTheList(benchmark::State& state) {
    Cards cards;
    // The result is not needed, and DoNotOptimize keeps the compiler from dropping the call for
    // that.
    for (auto _ : state) benchmark::DoNotOptimize(Interface::HitTest({270, 500}));
}
BENCHMARK(PressInTheList)->Unit(benchmark::kMicrosecond);

/// Without the drawing itself, which the graphics processor does.
void Painting(benchmark::State& state) {
    // Made before the painter and the cards, so it is still open when they are destroyed.
    const auto display = Display::Open({.isOffscreen = true});
    if (!display) return state.SkipWithError("nothing can be drawn here");
    Painter painter;
    Cards cards;
    for (auto _ : state) {
        painter.Begin(display->Width(), display->Height());
        Interface::Paint(painter);
        // The clock stands still during End, so the time covers Begin and Paint. End is still
        // called in each iteration, to close what Begin has opened.
        state.PauseTiming();
        painter.End();
        state.ResumeTiming();
    }
}
BENCHMARK(Painting)->Unit(benchmark::kMicrosecond);

}  // namespace
