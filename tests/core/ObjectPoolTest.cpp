#include <gmock/gmock.h>

#include "core/pools/ObjectPool.h"

using testing::ElementsAre;
using testing::IsEmpty;
using namespace TovixEngine;

namespace {

using Plate = std::shared_ptr<std::string>;

struct Cupboard {
    std::vector<std::string> broken;
    char next = 'A';
    ObjectPool<Plate> pool;

    explicit Cupboard(int size)
        : pool(
              size, [this] { return std::make_shared<std::string>(1, next++); },
              [this](const Plate& plate) { broken.push_back(*plate); }) {}

    std::vector<Plate> Lend(int count) {
        std::vector<Plate> lent;
        for (int i = 0; i < count; ++i) lent.push_back(pool.Allocate());
        return lent;
    }
    std::string Lent() {
        std::string names;
        for (const Plate& plate : pool.ActiveObjects()) names += *plate;
        return names;
    }
    std::string Rest() {
        std::string names;
        while (const Plate plate = pool.Allocate()) names += *plate;
        return names;
    }
};

TEST(ObjectPoolTest, LendsAgainWhatCameBackFirst) {
    Cupboard cupboard(3);
    const auto lent = cupboard.Lend(3);
    EXPECT_FALSE(cupboard.pool.Allocate());
    cupboard.pool.Free(lent[1]);
    cupboard.pool.Free(lent[0]);
    cupboard.pool.Free(lent[0]);
    cupboard.pool.Free(std::make_shared<std::string>("A"));
    cupboard.pool.Free(nullptr);
    EXPECT_EQ(cupboard.pool.FreeCount(), 2);
    EXPECT_EQ(cupboard.Rest(), "BA");
}

TEST(ObjectPoolTest, TakesBackTheOldestOrAChoice) {
    Cupboard cupboard(4);
    cupboard.Lend(4);
    cupboard.pool.FreeSome([](const Plate& plate) { return *plate == "B" || *plate == "C"; });
    EXPECT_EQ(cupboard.Lent(), "AD");
    EXPECT_EQ(cupboard.Rest(), "BC");
    cupboard.pool.FreeOldest(2);
    EXPECT_EQ(cupboard.Lent(), "BC");
    cupboard.pool.FreeOldest(5);
    EXPECT_EQ(cupboard.pool.FreeCount(), 4);
    EXPECT_EQ(cupboard.Rest(), "ADBC");
}

TEST(ObjectPoolTest, AWalkMayReturnWhatItIsGiven) {
    Cupboard cupboard(3);
    cupboard.Lend(3);
    std::string seen;
    for (const Plate& plate : cupboard.pool.ActiveObjects()) {
        seen += *plate;
        cupboard.pool.Free(Plate(plate));
    }
    EXPECT_EQ(seen, "ABC");
    EXPECT_EQ(cupboard.pool.ActiveCount(), 0);

    cupboard.Lend(3);
    for ([[maybe_unused]] const Plate& plate : cupboard.pool.ActiveObjects()) cupboard.pool.FreeAll();
    EXPECT_EQ(cupboard.pool.FreeCount(), 3);
}

TEST(ObjectPoolTest, ShrinksByTheFreeOnesFirst) {
    Cupboard cupboard(3);
    cupboard.Lend(2);
    cupboard.pool.Size(3);
    EXPECT_THAT(cupboard.broken, IsEmpty());
    cupboard.pool.Size(1);
    EXPECT_THAT(cupboard.broken, ElementsAre("C", "B"));
    EXPECT_EQ(cupboard.Lent(), "A");
    cupboard.pool.Size(3);
    EXPECT_EQ(cupboard.Rest(), "DE");
}

TEST(ObjectPoolTest, WithoutAMakerItLendsEmptyReferences) {
    ObjectPool<Plate> pool(2, {}, {});
    EXPECT_FALSE(pool.Allocate());
    EXPECT_EQ(pool.ActiveCount(), 1);
    pool.Size(0);
}

struct Spoon final : IObjectPoolFFItem<std::shared_ptr<Spoon>> {
    std::optional<ObjectPoolPlace<std::shared_ptr<Spoon>>> place;
    std::optional<ObjectPoolPlace<std::shared_ptr<Spoon>>>& _pObjectPoolListNode() override { return place; }
};

TEST(ObjectPoolTest, ItemsThatKnowTheirPlaceMustBeLent) {
    const auto make = [] { return std::make_shared<Spoon>(); };
    ObjectPoolFF<std::shared_ptr<Spoon>> pool(2, make, {});
    std::shared_ptr<Spoon> foreign;
    {
        ObjectPoolFF<std::shared_ptr<Spoon>> other(1, make, {});
        foreign = other.Allocate();
        EXPECT_THROW(pool.Free(foreign), std::invalid_argument);
    }
    EXPECT_THROW(pool.Free(foreign), std::invalid_argument);

    const auto first = pool.Allocate();
    const auto second = pool.Allocate();
    pool.Free(first);
    EXPECT_THROW(pool.Free(first), std::invalid_argument);
    EXPECT_EQ(pool.FreeCount(), 1);
    EXPECT_EQ(pool.Allocate(), first);
    pool.Size(1);
    EXPECT_THROW(pool.Free(first), std::invalid_argument);  // disposed of as the one lent last
    pool.Free(second);
    EXPECT_EQ(pool.FreeCount(), 1);
}

}  // namespace
