#pragma once

#include <functional>
#include <map>
#include <memory>

#include "platform/navigation/NavigationMesh.h"

/// Path requests on their way. An answer never comes inside the request, but in the step after it.
class PathQueue {
public:
    using Answer = std::function<void(std::shared_ptr<const NavigationPath>)>;

    /// Answers a number to cancel by.
    int Request(Vec3 from, Vec3 to, unsigned tags, Answer answer);
    /// The request calls nobody any more. Unknown numbers, and those of answered requests, do nothing.
    void Cancel(int request) { _waiting.erase(request); }

    /// Once a frame, before anything that may ask for paths. What is asked for in the answers waits for the next step.
    void Step(const NavigationMesh& mesh);

private:
    struct Waiting {
        Vec3 from, to;
        unsigned tags;
        Answer answer;
    };
    std::map<int, Waiting> _waiting;
    int _lastNumber = 0;
};
