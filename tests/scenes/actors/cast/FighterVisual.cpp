/*
 * Shows a fighter's model, feeds its speed to the animator, and fades the white flash of a hit.
 */
#include "tests/scenes/actors/cast/FighterVisual.h"

#include <algorithm>

#include "platform/animation/Animator.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/world/FigureRenderer.h"
#include "tests/scenes/actors/cast/FighterData.h"

REGISTER(FighterVisual)

namespace {
constexpr float FLASH_WHITENESS = 0.8f;
constexpr float FLASH_SECONDS = 0.3f;
}  // namespace

void FighterVisual::InitialiseActorVisual() {
    ActorVisualProject::InitialiseActorVisual();
    _figure->SetModel(Get<FighterData>()->_model);
}

// A new hit sets the whiteness back to its peak instead of adding to it.
void FighterVisual::TakeDamage(float, Vec3, Vec3, int, int) { _figure->SetWhiteness(FLASH_WHITENESS); }

void FighterVisual::OnUpdate() {
    ActorVisualProject::OnUpdate();
    Get<Animator>()->SetFloat("Speed", _pSpeed());
    // Whiteness falls by 1 in 0.3 seconds, so a flash from 0.8 is gone after 0.24.
    _figure->SetWhiteness(std::max(_figure->Whiteness() - Clock::Delta() / FLASH_SECONDS, 0.0f));
}
