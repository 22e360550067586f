#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <fmt/ranges.h>

#include "platform/base/Colour.h"
#include "platform/base/Random.h"
#include "platform/io/Http.h"

/// Small helpers for everything. A namespace, as several headers add to it.
namespace Extensions {

/// "#RRGGBB", without the opacity.
std::string ToRGBHash(Colour color);

/// A request that posts the fields as a form, in the order of their names. It leaves when it is called.
std::function<HttpRequest()> HttpPost(std::string url, const std::map<std::string, std::string>& post);

template <class List>
std::string StringJoin(const List& list, std::string_view separator) {
    return fmt::format("{}", fmt::join(list, separator));
}
/// For a list that may be missing: that reads "NULL".
template <class List>
std::string StringJoin(const List* list, std::string_view separator) {
    return list ? StringJoin(*list, separator) : "NULL";
}

/// Puts every element in another place: the list becomes one cycle through all of them.
template <class T>
void Shuffle(std::vector<T>& list) {
    for (int k = static_cast<int>(list.size()) - 1; k > 0; --k) std::swap(list[Random::Range(0, k)], list[k]);
}

template <class T, class... Elements>
void Add(std::vector<T>& list, Elements&&... elements) {
    (list.push_back(std::forward<Elements>(elements)), ...);
}

template <class Dictionary, class Action>
void EnumerateDictionary(const Dictionary& dict, const Action& action) {
    for (const auto& [key, value] : dict) action(key, value);
}

}  // namespace Extensions
