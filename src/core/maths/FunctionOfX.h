#pragma once

#include <string>
#include <vector>

#include "platform/object/ClassRegistry.h"

/// A sum of terms c * x^p.
class FunctionOfX {
public:
    struct FunctionSegment {
        float _multiplier = 0;
        int _powerInt = 0;
        bool _doUsePowerFloat = false;
        float _powerFloat = 0;

        RECORD(_multiplier, _powerInt, _doUsePowerFloat, _powerFloat)
    };

    std::vector<FunctionSegment> _segments;
    std::string _functionDescriptionString;

    float Run(float forX) const;
    /// "3x^2 + 2x -1". Sorts the segments, highest power first.
    static std::string MakeFunctionDescriptionString(std::vector<FunctionSegment>& segments);

    RECORD(_segments, _functionDescriptionString)
};
