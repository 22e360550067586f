/*
 * Reads one component of a vector with a range check, and writes all of them as text, for types
 * that offer a static length() and indexing.
 */
#pragma once

#include <stdexcept>
#include <string>

#include "platform/io/NumberText.h"

/// The single numbers of a vector of any length.
namespace VectorParts {

template <class Vector>
float At(const Vector& vector, int component) {
    // The limit comes from the type: 2 is accepted for a Vec3 and refused for a Vec2.
    if (component < 0 || component >= Vector::length()) throw std::out_of_range("a vector has no such component");
    return vector[component];
}

/// "(1.00, 0.50)"
template <class Vector>
std::string ToString(const Vector& vector) {
    std::string text;
    for (int i = 0; i < Vector::length(); ++i) text += (i == 0 ? "(" : ", ") + NumberText::Fixed(vector[i], 2);
    return text + ")";
}

}  // namespace VectorParts
