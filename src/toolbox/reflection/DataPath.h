#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace TovixEngine {

class DataPath;

class IDataPathReadOnly {
public:
    virtual ~IDataPathReadOnly() = default;
    /// The text of every step.
    virtual const std::vector<std::string>& _pElements() const = 0;
    /// For every step its index, or none when it is a name.
    virtual const std::vector<std::optional<int>>& _pIndices() const = 0;
    virtual const std::string& _pFullPath() const = 0;
    /// So many steps from there, as far as there are any; a length below 0 takes all.
    virtual DataPath Subpath(int startIndex, int length = -1) const = 0;
};

/// A place inside an object, as names of members and indices of elements: settings.levels[3].name
class DataPath final : public IDataPathReadOnly {
public:
    DataPath() = default;
    explicit DataPath(std::string_view pathStr) { ParsePathStr(pathStr); }

    const std::vector<std::string>& _pElements() const override { return _elements; }
    const std::vector<std::optional<int>>& _pIndices() const override { return _indices; }
    const std::string& _pFullPath() const override { return _fullPath; }
    DataPath Subpath(int startIndex, int length = -1) const override;
    bool _pIsEmpty() const { return _elements.empty(); }

    void Copy(const DataPath& srcPath) { *this = srcPath; }
    void Reset() { *this = {}; }
    /// Blanks do not count. Whatever reads as a whole number is an index, with or without brackets.
    void ParsePathStr(std::string_view pathStr);
    void Add(std::string_view elem);
    void Add(int index);
    void Add(std::string_view elem, std::optional<int> index);
    void RemoveLast();

    // These answer a new path, and leave this one as it is.
    [[nodiscard]] DataPath operator+(std::string_view newElement) const;
    [[nodiscard]] DataPath operator+(int newIndex) const;
    [[nodiscard]] DataPath operator--() const;

private:
    int Count() const { return static_cast<int>(_elements.size()); }

    std::vector<std::string> _elements;
    std::vector<std::optional<int>> _indices;
    std::string _fullPath;
};

}  // namespace TovixEngine
