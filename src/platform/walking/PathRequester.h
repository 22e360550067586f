#pragma once

#include <memory>

#include "platform/navigation/NavigationMesh.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

/// Asks for paths on the active ground, one at a time.
class PathRequester final : public Component {
public:
    /// In the next frame at the earliest, never inside the request. Without a ground the path has an error.
    Event<const std::shared_ptr<const NavigationPath>&> _onPathComplete;

    /// Takes the place of a request that is still on its way.
    void Request(Vec3 from, Vec3 to);
    /// Nobody is told of the path any more.
    void Cancel();

    /// One bit for each kind of ground that its owner may walk on.
    unsigned Tags() const { return _tags; }
    void SetTags(unsigned tags) { _tags = tags; }

    void OnDisable() override { Cancel(); }

private:
    unsigned _tags = NavigationShape::ALL_TAGS;
    int _request = 0;

    FIELDS(Component, _tags)
};
