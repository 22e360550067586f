#include "gamedata/StoreRoomUpgrade.h"

#include "gamedata/RemoteField.h"
#include "platform/io/Json.h"

bool StoreRoomUpgrade::ProcessCostMoneyData(std::string_view label, const Json& element) {
    return SetRemoteNumber(label, _costMoney, element["Cost_Money"], RemoteRanges::AMOUNT);
}

bool StoreRoomUpgrade::ProcessCostGoldData(std::string_view label, const Json& element) {
    return SetRemoteNumber(label, _costGold, element["Cost_Gold"], RemoteRanges::AMOUNT);
}

bool StoreRoomUpgrade::ProcessDeliverySpeedData(std::string_view label, const Json& element) {
    return SetRemoteNumber(label, _deliverySpeed, element["Delivery_Interval"], RemoteRanges::PERIOD);
}

bool StoreRoomUpgrade::ProcessUnloadSpeedData(std::string_view label, const Json& element) {
    return SetRemoteNumber(label, _unloadSpeed, element["Unload_Time"], RemoteRanges::SECONDS);
}

bool StoreRoomUpgrade::ProcessFillPercentageData(std::string_view label, const Json& element) {
    return SetRemoteNumber(label, _fillPercentage, element["Fill_Percentage"], RemoteRanges::PERCENTAGE);
}
