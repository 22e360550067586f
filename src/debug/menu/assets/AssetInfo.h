#pragma once

#include <memory>
#include <string>

#include "debug/menu/assets/AssetLogger.h"
#include "platform/base/LoadedAssets.h"
#include "platform/object/Ref.h"

class Material;

/// A group of assets that look alike: one line of the report.
class AssetLogger::AssetInfo {
public:
    virtual ~AssetInfo() = default;

    /// Whether both are groups of the same kind of asset, with the same name and facts.
    virtual bool Matches(const AssetInfo& other) const = 0;
    virtual std::shared_ptr<AssetInfo> GetClone() const = 0;
    virtual float SizeForComparison() const { return static_cast<float>(_memSize); }
    /// Below 0 when this group weighs more than the other.
    int CompareTo(const AssetInfo& other) const;

    std::string ToString(bool asDiff = false) const;
    std::string GetCountString(bool asDiff) const { return CountColumn(_count, " x", asDiff); }
    std::string GetMemSizeString() const { return MemoryColumn(_memSize, false); }
    std::string NameString() const { return "name: " + (_name.empty() ? "[no name]" : _name); }

    std::string _name;
    /// In bytes, of one of them.
    long long _memSize;
    /// In a difference: the change.
    int _count = 1;

protected:
    AssetInfo(std::string name, long long memSize) : _name(std::move(name)), _memSize(memSize) {}

    /// The rest of the line.
    virtual std::string Details() const = 0;
    /// The other group if it is of this kind and name.
    template <class Kind>
    const Kind* Namesake(const AssetInfo& other) const {
        return other._name == _name ? dynamic_cast<const Kind*>(&other) : nullptr;
    }
};

class AssetLogger::AssetInfo_Texture final : public AssetInfo {
public:
    explicit AssetInfo_Texture(const LoadedAssets::Texture& texture);
    bool Matches(const AssetInfo& other) const override;
    std::shared_ptr<AssetInfo> GetClone() const override { return std::make_shared<AssetInfo_Texture>(*this); }

private:
    std::string Details() const override;

    std::string _type;
    std::pair<int, int> _dimensions;
    std::string _format;
};

class AssetLogger::AssetInfo_Shader final : public AssetInfo {
public:
    explicit AssetInfo_Shader(const LoadedAssets::Shader& shader) : AssetInfo(shader.name, shader.bytes) {}
    bool Matches(const AssetInfo& other) const override { return Namesake<AssetInfo_Shader>(other) != nullptr; }
    std::shared_ptr<AssetInfo> GetClone() const override { return std::make_shared<AssetInfo_Shader>(*this); }

private:
    std::string Details() const override { return " " + NameString(); }
};

class AssetLogger::AssetInfo_AudioClip final : public AssetInfo {
public:
    explicit AssetInfo_AudioClip(const LoadedAssets::AudioClip& clip);
    bool Matches(const AssetInfo& other) const override;
    std::shared_ptr<AssetInfo> GetClone() const override { return std::make_shared<AssetInfo_AudioClip>(*this); }
    float SizeForComparison() const override { return _length; }

private:
    std::string Details() const override;

    /// In seconds.
    float _length;
    int _channels;
    /// Every sound is played into memory from its recipe.
    std::string _loadType = "Synthesised";
};

class AssetLogger::AssetInfo_Mesh final : public AssetInfo {
public:
    explicit AssetInfo_Mesh(const LoadedAssets::Mesh& mesh);
    bool Matches(const AssetInfo& other) const override;
    std::shared_ptr<AssetInfo> GetClone() const override { return std::make_shared<AssetInfo_Mesh>(*this); }

private:
    std::string Details() const override;

    int _vertexCount;
    int _subMeshCount;
};

class AssetLogger::AssetInfo_Material final : public AssetInfo {
public:
    explicit AssetInfo_Material(const Ref<Material>& material);
    bool Matches(const AssetInfo& other) const override;
    std::shared_ptr<AssetInfo> GetClone() const override { return std::make_shared<AssetInfo_Material>(*this); }

private:
    std::string Details() const override;

    /// Every material is drawn by the same program, in one go.
    std::string _shader = "world";
    int _passCount = 1;
};
