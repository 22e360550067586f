#include "platform/render/MeshCache.h"

#include <algorithm>
#include <cstring>
#include <fstream>

#include "platform/io/Text.h"

namespace render {

namespace {
struct Header {
    char mark[4] = {'M', 'E', 'S', 'H'};
    std::uint32_t size = 0;
    std::uint64_t key = 0, sum = 0;
};

bool IsMadeFrom(const Header& header, std::uint64_t key) {
    return std::memcmp(header.mark, Header().mark, sizeof header.mark) == 0 && header.key == key;
}

class Writer {
public:
    template <class T>
    void Put(const T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        _bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    template <class T>
    void PutAll(const std::vector<T>& values) {
        static_assert(std::is_trivially_copyable_v<T>);
        Put(static_cast<std::uint32_t>(values.size()));
        _bytes.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
    }
    void PutText(const std::string& text) {
        Put(static_cast<std::uint32_t>(text.size()));
        _bytes += text;
    }
    void PutMesh(const Mesh& mesh) {
        Put(mesh.bounds);
        PutAll(mesh.vertices);
        PutAll(mesh.indices);
    }
    const std::string& Bytes() const { return _bytes; }

private:
    std::string _bytes;
};

class CacheReader {
public:
    explicit CacheReader(std::string_view bytes) : _bytes(bytes) {}

    template <class T>
    void Take(T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        if (const char* from = Skip(sizeof value)) std::memcpy(&value, from, sizeof value);
    }
    template <class T>
    void TakeAll(std::vector<T>& values) {
        std::uint32_t count = 0;
        Take(count);
        const char* from = Skip(std::size_t{count} * sizeof(T));
        if (!from || count == 0) return;
        values.resize(count);
        std::memcpy(values.data(), from, values.size() * sizeof(T));
    }
    void TakeText(std::string& text) {
        std::uint32_t count = 0;
        Take(count);
        if (const char* from = Skip(count)) text.assign(from, count);
    }
    void TakeMesh(Mesh& mesh) {
        Take(mesh.bounds);
        TakeAll(mesh.vertices);
        TakeAll(mesh.indices);
        const auto isVertex = [&](std::uint32_t index) { return index < mesh.vertices.size(); };
        _isFine = _isFine && std::ranges::all_of(mesh.indices, isVertex);
    }
    bool IsFine() const { return _isFine; }

private:
    const char* Skip(std::size_t size) {
        _isFine = _isFine && size <= _bytes.size();
        if (!_isFine) return nullptr;
        const char* at = _bytes.data();
        _bytes.remove_prefix(size);
        return at;
    }

    std::string_view _bytes;
    bool _isFine = true;
};
}  // namespace

std::uint64_t MeshCache::Hash(std::string_view bytes, std::uint64_t seed) {
    std::uint64_t hash = seed ^ 0x9e3779b97f4a7c15 ^ bytes.size();
    const auto mix = [&](std::uint64_t word) {
        hash = (hash ^ word) * 0xff51afd7ed558ccd;
        hash ^= hash >> 32;
    };
    while (bytes.size() >= 8) {
        std::uint64_t word;
        std::memcpy(&word, bytes.data(), 8);
        mix(word);
        bytes.remove_prefix(8);
    }
    std::uint64_t rest = 0;
    std::memcpy(&rest, bytes.data(), bytes.size());
    mix(rest);
    return hash;
}

bool MeshCache::IsFresh(const Files::Path& file, std::uint64_t key) {
    Header header;
    std::ifstream stream(file, std::ios::binary);
    if (!stream.read(reinterpret_cast<char*>(&header), sizeof header)) return false;
    std::error_code error;
    return IsMadeFrom(header, key) && std::filesystem::file_size(file, error) == sizeof header + header.size;
}

std::optional<Model> MeshCache::Read(const Files::Path& file, std::uint64_t key) {
    const std::optional<std::string> bytes = Files::Read(file);
    Header header;
    if (!bytes || bytes->size() < sizeof header) return {};
    std::memcpy(&header, bytes->data(), sizeof header);
    const std::string_view body = std::string_view(*bytes).substr(sizeof header);
    if (!IsMadeFrom(header, key) || header.size != body.size() || header.sum != Hash(body)) return {};

    CacheReader reader(body);
    Model model;
    std::uint32_t parts = 0;
    reader.Take(model.bounds);
    reader.Take(model.dyes);
    reader.Take(model.pattern);
    reader.Take(model.shadowScale);
    reader.TakeAll(model.shades);
    reader.Take(parts);
    for (std::uint32_t i = 0; i < parts && reader.IsFine(); ++i) {
        Model::Part& part = model.parts.emplace_back();
        reader.TakeText(part.joint);
        reader.TakeMesh(part.mesh);
        for (Mesh& mesh : part.simpler) reader.TakeMesh(mesh);
    }
    return reader.IsFine() ? std::optional(std::move(model)) : std::nullopt;
}

bool MeshCache::Write(const Files::Path& file, std::uint64_t key, const Model& model) {
    Writer writer;
    writer.Put(model.bounds);
    writer.Put(model.dyes);
    writer.Put(model.pattern);
    writer.Put(model.shadowScale);
    writer.PutAll(model.shades);
    writer.Put(static_cast<std::uint32_t>(model.parts.size()));
    for (const Model::Part& part : model.parts) {
        writer.PutText(part.joint);
        writer.PutMesh(part.mesh);
        for (const Mesh& mesh : part.simpler) writer.PutMesh(mesh);
    }
    Header header;
    header.size = static_cast<std::uint32_t>(writer.Bytes().size());
    header.key = key;
    header.sum = Hash(writer.Bytes());

    // Renamed into place, but not flushed as saved games are: the sum finds whatever a power cut leaves.
    // Until then it has a name of its own, since somebody else may be writing the same model.
    Files::Path aside = file;
    aside += "." + Text::NewGuid() + ".new";
    std::ofstream stream(aside, std::ios::binary | std::ios::trunc);
    stream.write(reinterpret_cast<const char*>(&header), sizeof header);
    stream.write(writer.Bytes().data(), static_cast<std::streamsize>(writer.Bytes().size()));
    stream.close();
    std::error_code error;
    if (stream) std::filesystem::rename(aside, file, error);
    if (stream && !error) return true;
    std::filesystem::remove(aside, error);
    return false;
}

}  // namespace render
