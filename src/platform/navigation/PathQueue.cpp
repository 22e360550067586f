/*
 * Keeps path requests in a map ordered by rising number and answers them oldest first, one step at
 * a time.
 */
#include "platform/navigation/PathQueue.h"

#include "platform/base/Log.h"

int PathQueue::Request(Vec3 from, Vec3 to, unsigned tags, Answer answer) {
    _waiting.emplace(++_lastNumber, Waiting{from, to, tags, std::move(answer)});
    return _lastNumber;
}

void PathQueue::Step(const NavigationMesh& mesh) {
    // Requests made by an answer get higher numbers, so they cannot prolong this loop.
    const int last = _lastNumber;
    while (!_waiting.empty() && _waiting.begin()->first <= last) {
        // Taken out before the call, since the answer may itself add or cancel requests.
        const Waiting request = std::move(_waiting.extract(_waiting.begin()).mapped());
        try {
            request.answer(
                std::make_shared<const NavigationPath>(mesh.FindPath(request.from, request.to, request.tags)));
        } catch (const std::exception& e) {
            Log::Exception(e.what(), "path request");
        }
    }
}
