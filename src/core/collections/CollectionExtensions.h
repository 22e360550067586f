#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

#include <fmt/format.h>

#include "platform/base/Random.h"

/// Small operations on lists: anything with size() and an index. An empty list answers the element type's default.
/// A list that may be missing is passed by pointer.
class CollectionExtensions {
    template <class List>
    using Element = typename List::value_type;
    using OnIndex = std::function<void(int index)>;

public:
    /// The action may add and remove elements. It gets copies, as the list may move meanwhile.
    template <class List, class Action>
    static void ForEach(const List& list, const Action& action) {
        if (!IsSet(action)) return;
        for (std::size_t i = 0; i < list.size(); ++i) {
            Element<List> element = list[i];
            action(element);
        }
    }

    template <class List>
    static Element<List> First(const List& list) {
        return list.size() == 0 ? Element<List>() : list[0];
    }
    template <class List>
    static Element<List> Last(const List& list) {
        return list.size() == 0 ? Element<List>() : list[list.size() - 1];
    }

    template <class List>
    static Element<List> GetRandom(const List& list) {
        return list.size() == 0 ? Element<List>() : list[Random::Range(0, static_cast<int>(list.size()))];
    }
    /// Only for a real bool: a pointer in its place is an element to exclude.
    template <class T, std::same_as<bool> Bool>
    static T GetRandom(std::vector<T>& list, Bool doRemove) {
        if (list.empty()) return T();
        const auto chosen = list.begin() + Random::Range(0, static_cast<int>(list.size()));
        T element = *chosen;
        if (doRemove) list.erase(chosen);
        return element;
    }
    /// A second element that equals the excluded one can still be chosen.
    template <class List>
    requires(!std::is_same_v<Element<List>, bool>) static Element<List> GetRandom(const List& list,
                                                                                  const Element<List>& excluding) {
        const int count = static_cast<int>(list.size());
        const int excluded = IndexOf(list, excluding);
        if (excluded < 0) return GetRandom(list);
        if (count == 1) return Element<List>();
        return list[(excluded + Random::Range(0, count - 1) + 1) % count];
    }

    /// The index of the first equal element, or -1.
    template <class List>
    static int IndexOf(const List& list, const Element<List>& item) {
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (list[i] == item) return static_cast<int>(i);
        }
        return -1;
    }
    template <class List>
    static bool Contains(const List& list, const Element<List>& item) {
        return IndexOf(list, item) != -1;
    }

    /// All elements for a predicate that is not set.
    template <class List, class Predicate>
    static std::vector<Element<List>> FindAll(const List& list, const Predicate& predicate) {
        std::vector<Element<List>> found;
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (!IsSet(predicate) || predicate(list[i])) found.push_back(list[i]);
        }
        return found;
    }

    /// False when it is there already.
    template <class T>
    static bool AddOnce(std::vector<T>& list, const std::type_identity_t<T>& item) {
        if (Contains(list, item)) return false;
        list.push_back(item);
        return true;
    }
    /// Removes the first equal element for each item.
    template <class T, class Items>
    static void Remove(std::vector<T>& list, const Items& items) {
        if (static_cast<const void*>(&list) == static_cast<const void*>(&items)) return list.clear();
        for (const auto& item : items) {
            const auto found = std::ranges::find(list, item);
            if (found != list.end()) list.erase(found);
        }
    }
    template <class T>
    static void SafeClear(std::vector<T>* list) {
        if (list) list->clear();
    }

    /// Makes the target equal to the list, element by element.
    template <class List>
    static void CloneTo(const List& list, std::vector<Element<List>>* target) {
        if (!target || static_cast<const void*>(target) == static_cast<const void*>(&list)) return;
        target->resize(std::min(target->size(), list.size()));
        for (std::size_t i = 0; i < target->size(); ++i) (*target)[i] = list[i];
        for (std::size_t i = target->size(); i < list.size(); ++i) target->push_back(list[i]);
    }

    // New lists; the given ones stay as they are.
    template <class List, class Array>
    static std::vector<Element<List>> Add(const List& list, const Array& array) {
        return Concat(list, array);
    }
    template <class First, class Second>
    static std::vector<Element<First>> Concat(const First& first, const Second& second) {
        std::vector<Element<First>> all(first.begin(), first.end());
        all.insert(all.end(), second.begin(), second.end());
        return all;
    }
    template <class List>
    static std::vector<Element<List>> Push(const List& array, const Element<List>& item) {
        std::vector<Element<List>> all(array.begin(), array.end());
        all.push_back(item);
        return all;
    }

    /// Appends the value until there are enough. Both callbacks get the index of the new element.
    template <class T>
    static void SetCountAtLeast(std::vector<T>* list, int countAtLeast, const std::type_identity_t<T>& value,
                                const OnIndex& onPreAdd = {}, const OnIndex& onAdded = {}) {
        CheckList(list);
        const T added = value;  // the value may lie in the list itself
        while (static_cast<int>(list->size()) < countAtLeast) {
            if (onPreAdd) onPreAdd(static_cast<int>(list->size()));
            list->push_back(added);
            if (onAdded) onAdded(static_cast<int>(list->size()) - 1);
        }
    }
    /// Removes the last element until there are few enough. Both callbacks get the index of the removed element.
    template <class T>
    static void SetCountAtMost(std::vector<T>* list, int countAtMost, const OnIndex& onPreRemove = {},
                               const OnIndex& onRemoved = {}) {
        CheckList(list);
        CheckCount("countAtMost", countAtMost);
        while (static_cast<int>(list->size()) > countAtMost) {
            if (onPreRemove) onPreRemove(static_cast<int>(list->size()) - 1);
            if (!list->empty()) list->pop_back();
            if (onRemoved) onRemoved(static_cast<int>(list->size()));
        }
    }
    template <class T>
    static void SetCount(std::vector<T>* list, int count, const std::type_identity_t<T>& defaultValue,
                         const OnIndex& onPreAdd = {}, const OnIndex& onAdded = {}, const OnIndex& onPreRemove = {},
                         const OnIndex& onRemoved = {}) {
        CheckList(list);
        CheckCount("count", count);
        SetCountAtLeast(list, count, defaultValue, onPreAdd, onAdded);
        SetCountAtMost(list, count, onPreRemove, onRemoved);
    }

private:
    template <class Function>
    static bool IsSet(const Function& function) {
        if constexpr (std::is_class_v<Function> && requires { function.operator bool(); }) {
            return static_cast<bool>(function);
        } else {
            return true;
        }
    }
    static void CheckList(const void* list) {
        if (!list) throw std::invalid_argument("list is null");
    }
    static void CheckCount(const char* name, int count) {
        if (count < 0) throw std::out_of_range(fmt::format("expected non-negative value: {} is {}", name, count));
    }
};

namespace TovixEngine {
/// The same operations serve lists that can only be read.
using ReadOnlyListExtensions = ::CollectionExtensions;
}  // namespace TovixEngine
