#pragma once

#include "cafe/jobs/JobBase.h"

/// What a waiter does without work: walks to a random point between the tables. It is never queued.
class WanderJob final : public JobBase {
public:
    void OnStart(Character& character, Callback<> onStart, Callback<> onFinish) override;
    void OnUpdate() override;
};
