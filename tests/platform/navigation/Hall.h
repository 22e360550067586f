/*
 * Builds the shapes of one hall in the form a navigation mesh scans, and keeps the table centres
 * so that tests can measure distances to them.
 */
#pragma once

#include "platform/navigation/NavigationMesh.h"

/// The dining hall of the first café, with the street before it: fifteen tables, a gate on the left.
struct Hall {
    // The middle of the gap between the two long boxes, which end at x -4.7 and begin again at x
    // -2.7.
    static constexpr Vec3 GATE{-3.7f, 0, 0};

    std::vector<Vec3> tables;
    std::vector<NavigationShape> shapes;

    Hall() {
        using enum NavigationShape::Kind;
        shapes.push_back(NavigationShape::Floor({-6.6f, 0, 0}, {6.6f, 0, 25.1f}));
        shapes.push_back(NavigationShape::Floor({-14, 0, -6}, {14, 0, 0}));
        shapes.push_back(NavigationShape::Box(BLOCK, {-5.95f, 0, -0.14f}, {2.5f, 0.6f, 0.3f}));
        shapes.push_back(NavigationShape::Box(BLOCK, {2.55f, 0, -0.14f}, {10.5f, 0.6f, 0.3f}));
        shapes.push_back(NavigationShape::Box(BLOCK, {0, 0, 24}, {1.1f, 0.2f, 1.1f}));
        for (int row = 0; row < 5; ++row) {
            // Rows lie 4.3 apart, with the side tables 2.15 behind the middle one: row 0 has z 2.9
            // and 5.05.
            const float z = 4.3f * static_cast<float>(row);
            for (const Vec3 table : {Vec3(0, 0, z + 2.9f), Vec3(-3.7f, 0, z + 5.05f), Vec3(3.7f, 0, z + 5.05f)}) {
                tables.push_back(table);
                shapes.push_back(NavigationShape::Cylinder(BLOCK, table, 1.37f, 0.9f));
            }
        }
    }
};
