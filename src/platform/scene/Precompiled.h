#pragma once

// What nearly every component uses, compiled once.
#include "platform/base/Log.h"
#include "platform/base/Precompiled.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
