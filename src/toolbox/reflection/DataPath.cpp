/*
 * Keeps a path as names, optional indices and a joined text. Parsing, extending and cutting all go
 * through the last Add, which keeps the three in step.
 */
#include "toolbox/reflection/DataPath.h"

#include <algorithm>

#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace TovixEngine {

void DataPath::ParsePathStr(std::string_view pathStr) {
    // Copied before Reset, because the argument may view this path's own text.
    std::string text(pathStr);
    Reset();
    std::erase(text, ' ');
    // "a[2].b" becomes "a.2].b", whose parts lose a closing bracket below.
    std::ranges::replace(text, '[', '.');
    for (std::string_view part : Text::Split(text, '.')) {
        if (part.ends_with(']')) part.remove_suffix(1);
        Add(part);
    }
}

// A name that reads as a number counts as an index, so "a.2" and "a[2]" give the same path.
void DataPath::Add(std::string_view elem) { Add(elem, NumberText::ToInt(elem)); }

void DataPath::Add(int index) { Add(NumberText::Of(index), index); }

void DataPath::Add(std::string_view elem, std::optional<int> index) {
    _elements.emplace_back(elem);
    _indices.push_back(index);
    if (index) {
        _fullPath += "[" + NumberText::Of(*index) + "]";
    } else {
        _fullPath += (_fullPath.empty() ? "" : ".") + _elements.back();
    }
}

// The text is made anew, not cut: a name may be empty, or hold a point itself.
void DataPath::RemoveLast() {
    if (!_pIsEmpty()) *this = Subpath(0, Count() - 1);
}

DataPath DataPath::Subpath(int startIndex, int length) const {
    DataPath path;
    // A negative length is never reached, so it takes everything up to the end.
    for (int i = std::max(startIndex, 0); i < Count() && path.Count() != length; ++i)
        path.Add(_elements[i], _indices[i]);
    return path;
}

DataPath DataPath::operator+(std::string_view newElement) const {
    DataPath path = *this;
    path.Add(newElement);
    return path;
}

DataPath DataPath::operator+(int newIndex) const { return *this + NumberText::Of(newIndex); }

// Unlike the usual decrement, this leaves the path itself unchanged and answers a shorter copy.
DataPath DataPath::operator--() const {
    DataPath path = *this;
    path.RemoveLast();
    return path;
}

}  // namespace TovixEngine
