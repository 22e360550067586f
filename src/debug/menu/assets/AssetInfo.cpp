/*
 * Takes down the facts of a loaded texture, sound, mesh or material, decides whether two groups
 * are alike, and writes a group as one line of text. Each kind supplies Matches and Details, while
 * the shared CompareTo and ToString give the order and the leading columns. A fact that tells
 * assets apart belongs in both Matches and Details; left out of Matches, it would let differing
 * assets merge into one line.
 */
#include "debug/menu/assets/AssetInfo.h"

#include <fmt/format.h>

#include "platform/io/NumberText.h"
#include "platform/world/Material.h"

namespace {
/// "1.5", "2", "0.33".
std::string WithUpToTwoDecimals(float number) {
    // Zeros are stripped only as far as the point, so "10.00" becomes "10." and then "10", not
    // "1".
    std::string text = NumberText::Fixed(number, 2);
    while (text.ends_with('0')) text.pop_back();
    if (text.ends_with('.')) text.pop_back();
    return text;
}
}  // namespace

int AssetLogger::AssetInfo::CompareTo(const AssetInfo& other) const {
    // The whole group is weighed: three assets of 100 bytes come before one of 200. A negative
    // count, as in a difference, puts a group behind those that grew.
    const auto weight = [](const AssetInfo& info) {
        return info.SizeForComparison() * static_cast<float>(info._count);
    };
    // A tie gives 1 whichever side asks, so only the test for below 0 means anything.
    return weight(other) < weight(*this) ? -1 : 1;
}

std::string AssetLogger::AssetInfo::ToString(bool asDiff) const {
    // Only the count is written as a change; the size remains that of a single asset.
    return GetCountString(asDiff) + " " + GetMemSizeString() + Details();
}

// ---- textures

AssetLogger::AssetInfo_Texture::AssetInfo_Texture(const LoadedAssets::Texture& texture)
    : AssetInfo(texture.name, texture.bytes),
      _type(texture.type),
      _dimensions(texture.width, texture.height),
      _format(GetTextureFormat(&texture)) {}

bool AssetLogger::AssetInfo_Texture::Matches(const AssetInfo& other) const {
    const auto* texture = Namesake<AssetInfo_Texture>(other);
    // The size in bytes is not compared, so a group shows that of its first texture.
    return texture && texture->_type == _type && texture->_dimensions == _dimensions && texture->_format == _format;
}

std::string AssetLogger::AssetInfo_Texture::Details() const {
    return fmt::format(" {:<14} {:>4}*{:<4} format: {:<14} {}", _type, _dimensions.first, _dimensions.second, _format,
                       NameString());
}

// ---- sounds

AssetLogger::AssetInfo_AudioClip::AssetInfo_AudioClip(const LoadedAssets::AudioClip& clip)
    : AssetInfo(clip.name, clip.bytes), _length(clip.seconds), _channels(clip.channels) {}

bool AssetLogger::AssetInfo_AudioClip::Matches(const AssetInfo& other) const {
    const auto* clip = Namesake<AssetInfo_AudioClip>(other);
    // Lengths must be exactly equal, so two sounds that both show "1.5" can still stand on
    // separate lines.
    return clip && clip->_channels == _channels && clip->_length == _length;
}

std::string AssetLogger::AssetInfo_AudioClip::Details() const {
    return fmt::format(" length: {:<6} channels: {} loadType: {:<18} {}", WithUpToTwoDecimals(_length), _channels,
                       _loadType, NameString());
}

// ---- meshes

AssetLogger::AssetInfo_Mesh::AssetInfo_Mesh(const LoadedAssets::Mesh& mesh)
    : AssetInfo(mesh.name, mesh.bytes), _vertexCount(mesh.vertices), _subMeshCount(mesh.parts) {}

bool AssetLogger::AssetInfo_Mesh::Matches(const AssetInfo& other) const {
    const auto* mesh = Namesake<AssetInfo_Mesh>(other);
    return mesh && mesh->_vertexCount == _vertexCount && mesh->_subMeshCount == _subMeshCount;
}

std::string AssetLogger::AssetInfo_Mesh::Details() const {
    return fmt::format(" vertexCount: {:<5} subMeshCount: {:<4} {}", _vertexCount, _subMeshCount, NameString());
}

// ---- materials

AssetLogger::AssetInfo_Material::AssetInfo_Material(const Ref<Material>& material)
    : AssetInfo(material->Name(), sizeof(Material)) {}

bool AssetLogger::AssetInfo_Material::Matches(const AssetInfo& other) const {
    const auto* material = Namesake<AssetInfo_Material>(other);
    return material && material->_passCount == _passCount && material->_shader == _shader;
}

std::string AssetLogger::AssetInfo_Material::Details() const {
    // The name is not last here, so it is padded to keep the shaders in line. With "name: " taking
    // 6 of the 50 characters, this holds for names of up to 44.
    return fmt::format(" passCount: {:<2} {:<50} shader: {}", _passCount, NameString(), _shader);
}
