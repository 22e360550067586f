/*
 * Keeps callbacks until their time has come and calls them in one step of the frame, the earliest
 * due first. After itself calls nothing back, not even with 0 seconds.
 */
#include "platform/services/Answers.h"

#include <algorithm>
#include <iterator>

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"

namespace {
struct Waiting {
    double due;
    Callback<> answer;
};
PerRun<std::vector<Waiting>> all;

const FrameStep step(App::Phase::PUBLISH, [] {
    const auto isDue = [now = Clock::UnscaledTime()](const Waiting& waiting) { return waiting.due <= now; };
    const auto rest = std::stable_partition(all->begin(), all->end(), isDue);
    // Taken out first: answers lead to new questions.
    std::vector<Waiting> due(std::move_iterator(all->begin()), std::move_iterator(rest));
    all->erase(all->begin(), rest);
    std::stable_sort(due.begin(), due.end(), [](const Waiting& a, const Waiting& b) { return a.due < b.due; });
    // An answer that asks again adds to the list, not to this batch, and so waits for the next
    // step.
    for (const Waiting& waiting : due) waiting.answer.CallGuarded();
});
}  // namespace

void Answers::After(double seconds, Callback<> answer) {
    all->push_back({Clock::UnscaledTime() + seconds, std::move(answer)});
}
