#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/scene/Precompiled.h"
