#pragma once

#include <optional>

#include "platform/navigation/NavigationMesh.h"
#include "platform/object/Component.h"

/// Knows where people can walk in a scene, from the areas and obstacles that were there at the last scan. It scans by
/// itself once, when it starts; whoever moves walls and tables asks for the next scan.
class WalkingGround final : public Component {
public:
    /// The one that is switched on; empty while nobody can walk.
    static Ref<WalkingGround> Active();

    /// Paths that people are walking stay as they are.
    void Rescan();
    /// Only what lies in the box.
    void Update(const NavigationBox& box);

    const NavigationMesh& Mesh() const { return _mesh; }

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    /// How far the middle of a person keeps from walls and tables.
    float _personRadius = NavigationMesh::Settings().personRadius;
    float _stepHeight = NavigationMesh::Settings().stepHeight;

    NavigationMesh _mesh;

    FIELDS(Component, _personRadius, _stepHeight)
};
