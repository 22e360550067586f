#include "ui/screens/UIInputBlocker.h"

#include "core/jobs/BooleanStateRequests.h"
#include "platform/base/PerRun.h"
#include "platform/input/Pointers.h"

namespace {
struct BlockRequests : BooleanStateRequests {
    BlockRequests()
        : BooleanStateRequests([](bool isBlocked) { Pointers::SetEnabled(!isBlocked); },
                               [] { return UIInputBlocker::_pIsInputBlocked(); }, false, ERequestField::SOURCE) {}
};
PerRun<BlockRequests> _blockRequests;
}  // namespace

bool UIInputBlocker::_pIsInputBlocked() { return !Pointers::IsEnabled(); }

void UIInputBlocker::RequestInputBlocked(bool wantBlocked, const Identity& requester, int priority) {
    _blockRequests->RequestState(wantBlocked, requester, priority, true);
}
