/*
 * Checks the list helpers, the read-only list view, the priority queue, the weighted chooser and
 * the text helpers on small inputs with known results. The emphasis is on the edges: empty lists,
 * null pointers, empty callbacks, duplicates and lists that change while they are in use. Tests of
 * chance seed Random first, then compare frequencies with a tolerance or check a property that
 * must hold for each draw.
 */
#include <gmock/gmock.h>

#include "core/collections/CollectionExtensions.h"
#include "core/collections/PriorityQueue.h"
#include "core/collections/RandomWeightedOnProbability.h"
#include "core/collections/ReadOnlyListWrapper.h"
#include "core/helpers/ReplaceAll.h"
#include "core/helpers/TextExtensions.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Numbers = std::vector<int>;
using Calls = std::vector<std::string>;

namespace {

TEST(CollectionExtensionsTest, EmptyListsAnswerTheDefault) {
    // Shared pointers make the default visible: an empty list must answer with a null pointer,
    // which counts as false.
    const std::vector<std::shared_ptr<int>> none;
    EXPECT_FALSE(CollectionExtensions::First(none) || CollectionExtensions::Last(none) ||
                 CollectionExtensions::GetRandom(none) || CollectionExtensions::GetRandom(none, nullptr));
    EXPECT_EQ(CollectionExtensions::IndexOf(none, nullptr), -1);
}

// The callback appends to the list it is being called for, from 2 elements up to 40. ForEach must
// therefore look at the size again on each step and must not hold iterators, which push_back can
// invalidate.
TEST(CollectionExtensionsTest, ForEachSeesWhatIsAddedMeanwhile) {
    Numbers list{1, 2};
    Numbers seen;
    CollectionExtensions::ForEach(list, [&](int number) {
        if (list.size() < 40) list.push_back(number + 2);
        seen.push_back(number);
    });
    EXPECT_EQ(seen, list);
    // Calling an empty std::function would throw, so ForEach has to skip it.
    CollectionExtensions::ForEach(list, std::function<void(int)>());
}

TEST(CollectionExtensionsTest, RandomElementsSpareTheExcludedOne) {
    Random::Seed(5);
    const Numbers list{1, 2, 3};
    std::map<int, int> times;
    for (int i = 0; i < 3000; ++i) ++times[CollectionExtensions::GetRandom(list, 2)];
    EXPECT_EQ(times[2], 0);
    // The two remaining numbers must share the draws equally. Replacing an excluded hit by its
    // neighbour would give about 1000 to 2000 and fall outside the tolerance.
    EXPECT_NEAR(times[1], 1500, 150);
    // When the excluded element is the only one, the answer is the default, as for an empty list.
    EXPECT_EQ(CollectionExtensions::GetRandom(Numbers{2}, 2), 0);
    EXPECT_EQ(CollectionExtensions::GetRandom(Numbers{1}, 2), 1);

    // A bool as second argument means something else than an element: the drawn element is taken
    // out of the list. That is what ends the loop, after each number has come up once.
    Numbers bag{1, 2, 3};
    Numbers drawn;
    while (!bag.empty()) drawn.push_back(CollectionExtensions::GetRandom(bag, true));
    EXPECT_THAT(drawn, testing::UnorderedElementsAre(1, 2, 3));
}

TEST(CollectionExtensionsTest, APointerIsAnElementToExclude) {
    Referable own, other;
    std::vector<Ref<Referable>> list{own, other};
    // A raw pointer also converts to bool, which would choose the overload that removes what it
    // draws. The unchanged size afterwards shows that the pointer was taken as the element to
    // exclude.
    for (int i = 0; i < 20; ++i) ASSERT_EQ(CollectionExtensions::GetRandom(list, &own), Ref(other));
    EXPECT_EQ(list.size(), 2u);
}

TEST(CollectionExtensionsTest, MakesListsEqual) {
    // The three pairs make the target shrink, grow and become empty.
    const std::pair<Numbers, Numbers> cases[] = {{{1, 2}, {7, 8, 9}}, {{1, 2, 3}, {9}}, {{}, {4}}};
    for (auto [list, target] : cases) {
        CollectionExtensions::CloneTo(list, &target);
        EXPECT_EQ(target, list);
    }
    // A null target is ignored, here and in SafeClear.
    CollectionExtensions::CloneTo(Numbers{1}, nullptr);
    CollectionExtensions::SafeClear<int>(nullptr);
}

TEST(CollectionExtensionsTest, RemovesOnceForEachItem) {
    Numbers list{1, 2, 1};
    // Each item removes one occurrence: the two 1s take away both 1s of the list, and the 5, which
    // is not there, is passed over. A single 1 would leave {2, 1}.
    CollectionExtensions::Remove(list, Numbers{1, 1, 5});
    EXPECT_THAT(list, ElementsAre(2));
    EXPECT_THAT(CollectionExtensions::FindAll(Numbers{1, 2, 3, 4}, [](int n) { return n % 2 == 0; }),
                ElementsAre(2, 4));
    // An empty predicate filters nothing out.
    EXPECT_THAT(CollectionExtensions::FindAll(Numbers{1, 2}, std::function<bool(int)>()), ElementsAre(1, 2));
    EXPECT_THAT(CollectionExtensions::Push(CollectionExtensions::Concat(Numbers{1}, Numbers{2}), 3),
                ElementsAre(1, 2, 3));
}

TEST(CollectionExtensionsTest, SetsCountsAndTellsEachStep) {
    Calls calls;
    // Makes a callback that records its step together with the index. The label is captured by
    // value, because the parameter is gone by the time the callback runs.
    const auto note = [&](const char* what) {
        return [&calls, what](int index) { calls.push_back(what + std::to_string(index)); };
    };
    std::vector<char> list{'a'};
    const auto setCount = [&](int count) {
        calls.clear();
        CollectionExtensions::SetCount(&list, count, 'x', note("pre-add "), note("added "), note("pre-remove "),
                                       note("removed "));
    };
    setCount(3);
    EXPECT_THAT(list, ElementsAre('a', 'x', 'x'));
    EXPECT_THAT(calls, ElementsAre("pre-add 1", "added 1", "pre-add 2", "added 2"));
    // Elements go from the end, so the indices count down, and each pair of calls encloses the
    // change of one element.
    setCount(1);
    EXPECT_THAT(list, ElementsAre('a'));
    EXPECT_THAT(calls, ElementsAre("pre-remove 2", "removed 2", "pre-remove 1", "removed 1"));

    // Gives the text of a logic_error, or an empty string if nothing is thrown; other exceptions
    // pass through and fail the test.
    const auto messageOf = [](auto call) -> std::string {
        try {
            call();
        } catch (const std::logic_error& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(messageOf([&] { setCount(-1); }), "expected non-negative value: count is -1");
    // The count is checked before the list is touched, so a refused call leaves it as it was.
    EXPECT_EQ(list.size(), 1u);
    EXPECT_EQ(messageOf([] { CollectionExtensions::SetCountAtMost<int>(nullptr, 1); }), "list is null");
}

TEST(ReadOnlyListWrapperTest, FollowsItsGetterAndRefusesChanges) {
    auto shown = std::make_shared<const Numbers>(Numbers{4, 5, 6});
    // The getter captures the variable by reference, so assigning another list to it below also
    // changes what the view shows.
    TovixEngine::ReadOnlyListWrapper<int> view([&] { return shown; });
    EXPECT_THAT(Numbers(view.begin(), view.end()), ElementsAre(4, 5, 6));
    EXPECT_EQ(CollectionExtensions::Last(view), 6);
    Numbers copy(5);
    // The second argument is the position in the target where copying starts. Three numbers from
    // position 1 fit into five; from position 3 they would need six, which throws.
    view.CopyTo(copy, 1);
    EXPECT_THAT(copy, ElementsAre(0, 4, 5, 6, 0));
    EXPECT_THROW(view.CopyTo(copy, 3), std::out_of_range);

    shown = std::make_shared<const Numbers>(Numbers{9});
    EXPECT_EQ(view.Count(), 1);
    EXPECT_TRUE(view.Contains(9));
    EXPECT_THROW(view.Add(1), std::logic_error);
    EXPECT_THROW(view.RemoveAt(0), std::logic_error);
    // A getter that gives no list is an error, not an empty list.
    shown = nullptr;
    EXPECT_THROW(view.Count(), std::logic_error);
}

TEST(PriorityQueueTest, GivesTheSmallestFirst) {
    PriorityQueue<int> queue;
    // The 3 comes twice, to make sure that equal elements are both kept. The inner order is
    // checked after each single step, so a failure points to the operation that broke it.
    for (const int number : {5, 3, 8, 1, 9, 3, 7, 2}) {
        queue.Enqueue(number);
        ASSERT_TRUE(queue.IsConsistent());
    }
    Numbers taken;
    while (queue.Count() > 0) {
        taken.push_back(queue.Dequeue());
        ASSERT_TRUE(queue.IsConsistent());
    }
    EXPECT_THAT(taken, ElementsAre(1, 2, 3, 3, 5, 7, 8, 9));
    EXPECT_THROW(queue.Dequeue(), std::out_of_range);
    queue.Enqueue(5);
    queue.Enqueue(3);
    EXPECT_EQ(queue.ToString(), "3 5 count = 2");
}

TEST(RandomWeightedTest, PicksByWeight) {
    Random::Seed(7);
    RandomWeightedOnProbability<char> chooser;
    // With no entries the answer is the default of the item type.
    EXPECT_EQ(chooser.GetRandom(), '\0');
    chooser.AddEntry('A', 1);
    chooser.AddEntry('-', 0);
    chooser.AddEntry('B', 3);
    const auto share = [&](char item) {
        int times = 0;
        for (int i = 0; i < 4000; ++i) times += chooser.GetRandom() == item;
        return times / 4000.0;
    };
    // Weights are relative, not percentages: 1 / (1 + 0 + 3) = 0.25. An entry of weight 0 must
    // never be drawn.
    EXPECT_NEAR(share('A'), 0.25, 0.03);
    EXPECT_EQ(share('-'), 0);

    // The share of a removed entry goes to all others, not to its neighbour.
    chooser.AddEntry('C', 4);
    // Leaves the weights 1, 0 and 4, so 'A' has 1 / 5 = 0.2. If the range of 'B' were simply given
    // to the next entry, 'A' would stay at 1 / 8.
    chooser.RemoveEntry('B');
    EXPECT_NEAR(share('A'), 0.2, 0.03);
    chooser.RemoveEntry('C');
    EXPECT_EQ(share('A'), 1);
}

TEST(TextExtensionsTest, Shuffle) {
    Random::Seed(3);
    for (int i = 0; i < 100; ++i) {
        Numbers list{0, 1, 2, 3, 4};
        Extensions::Shuffle(list);
        // One cycle through all elements: none stays in its place.
        int length = 1;
        // Follows each element to the position it names until it is back at 0. {1, 2, 3, 4, 0}
        // gives 5 steps, whereas {1, 0, 3, 4, 2} falls into two cycles and gives only 2.
        for (int at = list[0]; at != 0; at = list[at]) ++length;
        ASSERT_EQ(length, 5);
    }
}

TEST(TextExtensionsTest, ReplacingAlwaysEnds) {
    // The replacement contains the text that is searched, so the search has to go on behind what
    // was inserted.
    EXPECT_EQ(ReplaceAll("a-a", "a", "aa"), "aa-aa");
    // An empty search text matches everywhere, so it has to leave the text as it is.
    EXPECT_EQ(ReplaceAll("a-a", "", "b"), "a-a");
}

TEST(TextExtensionsTest, Texts) {
    // Channels are cut off, not rounded: 0.5 * 255 = 127.5 becomes 7F. Alpha is left out.
    EXPECT_EQ(Extensions::ToRGBHash({1, 0.5f, 0, 0.2f}), "#FF7F00");
    EXPECT_EQ(Extensions::ToRGBHash({0.999f, 0.003f, 0}), "#FE0000");
    // Values outside 0 to 1 are not clamped and take more than two digits: 510 is 1FE, and -255 is
    // FFFFFF01 as 32 bits.
    EXPECT_EQ(Extensions::ToRGBHash({2, -1, 0}), "#1FEFFFFFF0100");
    EXPECT_EQ(Extensions::StringJoin(Numbers{1, 2, 3}, ", "), "1, 2, 3");
    EXPECT_EQ(Extensions::StringJoin(Numbers{}, ", "), "");
    // A null list gives a word of its own, which keeps it apart from an empty one. The cast
    // supplies the element type that a bare nullptr lacks.
    EXPECT_EQ(Extensions::StringJoin(static_cast<const Numbers*>(nullptr), ", "), "NULL");
}

}  // namespace
