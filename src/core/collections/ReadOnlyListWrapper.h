/*
 * Lets callers read a std::vector without being able to change it, whether the list is held by
 * shared pointer or fetched through a function. Reading starts at Shown, which asks the base class
 * for the list and turns a null into std::logic_error, so the methods built on it need no null
 * test. The mutating methods just throw that same type. With value_type, size and an index, the
 * wrapper can itself be passed to the CollectionExtensions templates.
 */
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "core/collections/CollectionExtensions.h"

namespace TovixEngine {

/// Shows a list, or whatever list a function yields at the moment of each call.
template <class T>
class ReadOnlyListWrapperBase {
public:
    using List = std::vector<T>;
    using DGetWrappedList = std::function<std::shared_ptr<const List>()>;

    ReadOnlyListWrapperBase() = default;
    explicit ReadOnlyListWrapperBase(std::shared_ptr<const List> wrappedList) : _wrappedList(std::move(wrappedList)) {}
    explicit ReadOnlyListWrapperBase(DGetWrappedList getWrappedList) : _getWrappedList(std::move(getWrappedList)) {}

    /// Null when nothing is shown.
    std::shared_ptr<const List> _pWrappedList() const {
        // A fixed list wins over the function. The function's answer is not stored, so two calls
        // may yield two different lists.
        if (_wrappedList) return _wrappedList;
        return _getWrappedList ? _getWrappedList() : nullptr;
    }

private:
    std::shared_ptr<const List> _wrappedList;
    DGetWrappedList _getWrappedList;
};

/// A list that can be read like any other and refuses every change by throwing.
/// Reading throws too when no list is shown.
template <class T>
class ReadOnlyListWrapper final : public ReadOnlyListWrapperBase<T> {
public:
    using value_type = T;
    using ReadOnlyListWrapperBase<T>::ReadOnlyListWrapperBase;

    // Returns a copy: the list may be kept alive by nothing but the temporary pointer from Shown,
    // and a reference could outlive it. An index past the end throws std::out_of_range from at().
    T operator[](std::size_t index) const { return Shown()->at(index); }
    std::size_t size() const { return Shown()->size(); }
    int Count() const { return static_cast<int>(size()); }
    bool Contains(const T& item) const { return CollectionExtensions::Contains(*Shown(), item); }
    int IndexOf(const T& item) const { return CollectionExtensions::IndexOf(*Shown(), item); }
    /// Writes the elements into the array, from the index on. Throws when they do not fit.
    void CopyTo(std::vector<T>& array, int arrayIndex) const {
        // One pointer serves both the check and the copy, so both see the same list even when a
        // function supplies it.
        const auto shown = Shown();
        // A negative index is ruled out first, as the sum is unsigned and would wrap. In an array
        // of 5, two elements fit at index 3 (3 + 2 = 5) but not at index 4.
        if (arrayIndex < 0 || arrayIndex + shown->size() > array.size()) {
            throw std::out_of_range("the list does not fit into the array");
        }
        std::copy(shown->begin(), shown->end(), array.begin() + arrayIndex);
    }
    bool IsReadOnly() const { return true; }

    /// Keeps the list alive that is shown when the walk begins.
    class Iterator {
    public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using reference = const T&;
        using pointer = const T*;
        using iterator_category = std::forward_iterator_tag;

        Iterator() = default;
        Iterator(std::shared_ptr<const std::vector<T>> list, std::size_t index)
            : _list(std::move(list)), _index(index) {}
        const T& operator*() const { return (*_list)[_index]; }
        Iterator& operator++() {
            ++_index;
            return *this;
        }
        Iterator operator++(int) {
            Iterator old = *this;
            ++_index;
            return old;
        }
        // Compares positions alone, because end() carries a size and no list. The result has
        // meaning only within one walk.
        bool operator==(const Iterator& other) const { return _index == other._index; }

    private:
        std::shared_ptr<const std::vector<T>> _list;
        std::size_t _index = 0;
    };
    Iterator begin() const { return {Shown(), 0}; }
    Iterator end() const { return {nullptr, size()}; }

    [[noreturn]] void Set(int, const T&) { Refuse("Cannot set item in readonly list"); }
    [[noreturn]] void Add(const T&) { Refuse("Cannot add item in readonly list"); }
    [[noreturn]] void Clear() { Refuse("Cannot clear items in readonly list"); }
    [[noreturn]] void Insert(int, const T&) { Refuse("Cannot insert item in readonly list"); }
    [[noreturn]] void Remove(const T&) { Refuse("Cannot remove item in readonly list"); }
    [[noreturn]] void RemoveAt(int) { Refuse("Cannot remove item in readonly list"); }

private:
    std::shared_ptr<const std::vector<T>> Shown() const {
        // The base class depends on T, so its method is found only through this.
        auto list = this->_pWrappedList();
        if (!list) throw std::logic_error("the read-only list shows no list");
        return list;
    }
    [[noreturn]] static void Refuse(const char* message) { throw std::logic_error(message); }
};

}  // namespace TovixEngine
