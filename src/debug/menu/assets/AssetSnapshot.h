#pragma once

#include <span>
#include <string>
#include <string_view>

#include "debug/menu/assets/AssetLogger.h"
#include "platform/io/DateTime.h"

/// The assets in memory at one moment, or the difference between two such counts.
class AssetLogger::Snapshot {
public:
    struct Kind {
        std::string_view name;
        AssetInfos Snapshot::*infos;
    };
    /// In the order of the report.
    static std::span<const Kind> Kinds();

    /// The report. As a difference, its numbers have signs and colours.
    std::string ToString(bool asDiff = false) const;

    int _pTotalSceneObjects() const { return _totalSceneObjects; }
    void _pTotalSceneObjects(int count) { _totalSceneObjects = count; }
    /// Objects, components and assets of every kind.
    int _pTotalAssets() const { return _totalAssets; }
    void _pTotalAssets(int count) { _totalAssets = count; }

    DateTime _timeStamp = DateTime::Now();
    AssetInfos _textureInfos, _shaderInfos, _audioInfos, _meshInfos, _materialInfos;

private:
    static std::string LabelledCount(std::string_view label, long long count, bool asDiff);
    std::string Summary(const Kind& kind, bool asDiff) const;
    std::string Section(const Kind& kind, bool asDiff) const;

    int _totalSceneObjects = 0;
    int _totalAssets = 0;
};
