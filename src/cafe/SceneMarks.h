#pragma once

#include "platform/object/Component.h"

// Components that do nothing: they only say what their object is.

class DeliveryTruck final : public Component {};

class ObjectRestoreController final : public Component {};
