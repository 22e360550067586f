#pragma once

#include <string_view>

#include "platform/object/ClassRegistry.h"

class Json;

/// One level of a store room.
struct StoreRoomUpgrade {
    double _pCostMoney() const { return _costMoney; }
    double _pCostGold() const { return _costGold; }
    float _pDeliverySpeed() const { return _deliverySpeed; }
    float _pUnloadSpeed() const { return _unloadSpeed; }
    float _pFillPercentage() const { return _fillPercentage; }

    /// Each takes its own member of the remote element, and answers whether the field changed.
    bool ProcessCostMoneyData(std::string_view label, const Json& element);
    bool ProcessCostGoldData(std::string_view label, const Json& element);
    bool ProcessDeliverySpeedData(std::string_view label, const Json& element);
    bool ProcessUnloadSpeedData(std::string_view label, const Json& element);
    bool ProcessFillPercentageData(std::string_view label, const Json& element);

    double _costMoney = 0;
    double _costGold = 0;
    /// Seconds between deliveries, and seconds to unload one.
    float _deliverySpeed = 0;
    float _unloadSpeed = 0;
    /// How much of the room one delivery fills.
    float _fillPercentage = 0;

    RECORD(_costMoney, _costGold, _deliverySpeed, _unloadSpeed, _fillPercentage)
};
