/*
 * Carries out a fighter's attack as two swings in a row, of which the second does the damage. The
 * brain requests WIND_UP; the chain set up here leads from it to BLOW, which hits as it starts.
 */
#include "tests/scenes/actors/cast/FighterMoves.h"

#include "actors/brain/BrainActorBase.h"
#include "actors/moves/MoveProject.h"
#include "platform/animation/Animator.h"
#include "tests/scenes/actors/cast/Fighter.h"

REGISTER_IN(TovixActor::MovementSystemFactory, FighterMoves)

namespace {
/// One half of an attack, in which the figure swings its arms.
class Swing : public TovixActor::MoveProject {
public:
    Swing(FighterMoves& system, unsigned hashId) : MoveProject(Ref(system)), _hashId(hashId) {}

    unsigned _pHashId() const override { return _hashId; }
    int _pPriority() const override { return MOVE_PRIORITY_ATTACK; }
    bool _pIsAnAttack() const override { return true; }
    // Each half lasts 0.35 seconds, so the blow lands about that long after the wind-up began, and
    // the whole attack takes about 0.7.
    bool _pHasCompleted() const override { return _pTimeSinceStart() >= SECONDS; }

    bool Start(const TovixActor::Arguments& parameters) override {
        _pAnimator()->SetBool("Swings", true);
        if (_hashId == FighterMoves::BLOW) Hit();
        return MoveProject::Start(parameters);
    }

protected:
    void OnFinishAndAbort() override {
        MoveProject::OnFinishAndAbort();
        _pAnimator()->SetBool("Swings", false);
    }

private:
    static constexpr float SECONDS = 0.35f;

    void Hit() {
        const Fighter& fighter = *_actorOwnerLogic.As<Fighter>();
        // The target can die or leave during the wind-up, so it is checked again at the moment of
        // the blow.
        if (!fighter._pHasTargetValid()) return;
        const TovixActor::TargetInfo target = fighter._pBrain()->_pTargetInfo();
        // The direction is negated so that the normal points from the target back to the fighter.
        target._actorTarget->TakeDamage(fighter.Data()._strength, target._positionTarget, -target._dirToTarget,
                                        fighter._pIdActor(), false, 0);
    }

    unsigned _hashId;
};
}  // namespace

void FighterMoves::SetUpMoveChains() {
    Swing& windUp = MakeMove<Swing>(*this, WIND_UP);
    // BLOW is reached as the successor of the wind-up and has no chain under its own hash.
    windUp._pMoveNext(&MakeMove<Swing>(*this, BLOW));
    SetMoveChain(WIND_UP, &windUp);
}

int FighterMoves::GetMovePriority(unsigned hashId) const {
    return hashId == WIND_UP ? Swing::MOVE_PRIORITY_ATTACK : MovementSystemProject::GetMovePriority(hashId);
}

std::string FighterMoves::GetMoveNameFromHash(unsigned hashId) const {
    return hashId == WIND_UP ? "wind-up" : MovementSystemProject::GetMoveNameFromHash(hashId);
}
