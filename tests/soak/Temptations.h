#pragma once

#include <functional>

class GameRun;
class RandomGenerator;

/// Brings about at once what a player would have to wait for.
namespace Temptations {

void BringAdvertTab(GameRun& game);
/// One of: an advert tab, a reward on the road, a finished research, an absence, an advert that ends oddly,
/// the panel of an area.
void BringAny(GameRun& game, RandomGenerator& dice);
/// From a clear café over the globe to any that is open.
void Travel(GameRun& game, RandomGenerator& dice);
/// Opens the shop and presses any "Buy" that is free; the function is called just before. False when the shop cannot be
/// opened now.
bool BuyInShop(GameRun& game, RandomGenerator& dice, const std::function<void()>& beforeBuying = {});

}  // namespace Temptations
