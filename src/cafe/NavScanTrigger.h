#pragma once

#include "platform/object/Component.h"

/// For clips and scene events that change where people can walk.
class NavScanTrigger final : public Component {
public:
    void ScanNav();

    HANDLERS(ScanNav)
};
