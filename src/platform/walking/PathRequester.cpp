#include "platform/walking/PathRequester.h"

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/navigation/PathQueue.h"
#include "platform/object/Registration.h"
#include "platform/walking/WalkingGround.h"

REGISTER(PathRequester)

namespace {
/// Answers at the beginning of a frame, before anybody in it can ask.
struct Requests {
    Requests() {
        App::Current().On(App::Phase::PUBLISH, [this] {
            const Ref<WalkingGround> ground = WalkingGround::Active();
            queue.Step(ground ? ground->Mesh() : nowhere);
        });
    }
    PathQueue queue;
    NavigationMesh nowhere;
};
PerRun<Requests> requests;
}  // namespace

void PathRequester::Request(Vec3 from, Vec3 to) {
    Cancel();
    _request = requests->queue.Request(from, to, _tags, [self = Ref<PathRequester>(this)](auto path) {
        if (self) self->_onPathComplete.Raise(path);
    });
}

void PathRequester::Cancel() {
    if (_request) requests->queue.Cancel(_request);
    _request = 0;
}
