/*
 * Sets the animator flags and the effect of a marker from the state of its point. ChangeState
 * stores the data and picks the look, and OnEnabled runs it again with the stored data. For an
 * available point that was not viewed yet, it starts the coroutine Unlock, which plays the
 * animation and then sets the flags itself. Until Unlock ends or the marker is disabled,
 * ChangeState returns at once and cannot disturb the animation.
 */
#include "client/world/MapMarker.h"

#include <algorithm>
#include <memory>

#include "assets/AssetCacher.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Particles.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

QORV_DESCRIBE(MapMarker) {
  QORV_FIELDS(ChatNode, m_blipEffectTID, m_fogEffect);
}

MapMarker::MapMarker() = default;
MapMarker::~MapMarker() = default;

void MapMarker::OnEnabled() {
  if (m_data && FindAnimator()) ChangeState(m_data, !m_data->RegionPeriodicPOIViewed());
}

Ref<Animator> MapMarker::FindAnimator() const {
  return Owner().GetInChildren<Animator>();
}
void MapMarker::SetFlags(bool a_on, bool a_active) {
  const Ref<Animator> animator = FindAnimator();
  UIUtils::SetBool(animator, "On", a_on);
  UIUtils::SetBool(animator, "Active", a_active);
}

// --- State of the point ---

void MapMarker::ChangeState(Ref<MapPOIData> a_data, bool a_waitForUnlock) {
  // While unlocking, new data is not stored either, so m_data stays the same for the whole
  // coroutine, which reads it after a wait.
  if (!a_data || unlocking) return;
  m_data = std::move(a_data);
  const MapPOITemplate& type = *m_data->Template();
  // The order of the cases matters. An active periodic point that meets its requirements is shown
  // as active even if its rewards are exhausted, and a completed point does not start the unlock
  // animation.
  if (Current::Player()->IsActivePeriodicPOI(type) && m_data->MeetsUnlockRequirements()) {
    SetFlags(false, true);
    ShowBlipEffect();
  } else if (m_data->RewardsExhausted() || m_data->IsCompleted()) {
    SetFlags(true, false);
    DestroyBlip();
  } else if (m_data->IsAvailable && a_waitForUnlock) {
    Start(Unlock());
  } else if (m_data->IsAvailable && type.m_isMainline) {
    SetFlags(false, true);
    ShowBlipWhenNext();
  } else {
    SetFlags(m_data->IsAvailable, false);
  }
}

// --- Effect on the next point of the story ---

void MapMarker::ShowBlipWhenNext() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const RegionInstance* region = map ? map->CurrentRegion() : nullptr;
  if (region && region->IsNextPOIOnMainline(m_data->TemplateID())) {
    ShowBlipEffect();
  } else {
    DestroyBlip();
  }
}
void MapMarker::ShowBlipEffect() {
  // An id of 0 means that there is no effect. An existing effect is kept, so repeated calls do not
  // stack copies.
  if (m_blipEffectTID == 0 || m_blipEffect) return;
  AssetCacher::Get().CacheAsset(m_blipEffectTID);
  m_blipEffect = AssetCacher::Get().InstantiateSceneObject(m_blipEffectTID, &Owner());
  if (!m_blipEffect) return;
  m_blipEffect->SetPosition(Owner().Position());
  m_blipEffect->SetRotation(Quaternion::Identity);
}
void MapMarker::DestroyBlip() {
  if (m_blipEffect) Destroy(m_blipEffect.Get());
  // ShowBlipEffect creates a new effect only if this is null.
  m_blipEffect = nullptr;
}
Routine MapMarker::FadeOutBlip(float a_seconds) {
  if (!m_blipEffect) co_return;
  UIUtils::SetTrigger(m_blipEffect->GetInChildren<Animator>(), "Fade");
  co_await Seconds(a_seconds);
  DestroyBlip();
}

// --- Unlock animation, which is only shown once ---

static bool IsSafeOpen() {
  return UIManager::HasInstance() && UIManager::Instance()->IsOpen(GameSettings::Screens().SafeOpenUITID());
}

Routine MapMarker::Unlock() {
  unlocking = true;
  // Holds the animation back while the marker is not shown, a safe is being opened or the loading
  // screen is visible.
  co_await While([this] { return !Owner().Shown() || IsSafeOpen() || !LoadingScreen::IsHidden(); });

  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const int32_t effectID = map ? map->NewPOIUnlockedTID() : 0;
  Ref<SceneObject> effect;
  if (effectID != 0) effect = AssetCacher::Get().InstantiateSceneObject(effectID, &Owner());
  // Destroys the effect even if the coroutine is canceled. Otherwise, the effect would play again whenever the map is
  // opened.
  const std::shared_ptr<void> end(nullptr, [effect](void*) { Destroy(effect.Get()); });
  float length = 0;
  if (const Ref<Animator> animator = FindAnimator()) {
    animator->Trigger("Unlock");
    // Applies the trigger at once, so that the clip of the unlock state is read below. Without a
    // clip, length stays 0.
    animator->Advance(0);
    const auto clips = animator->Clips();
    if (!clips.empty()) length = clips.front().length;
  }
  // Set before the animation has ended. If the marker is disabled after this line, OnEnabled
  // passes false and the animation does not start again. If it is disabled earlier, the animation
  // is still due.
  m_data->SetRegionPeriodicPOIViewed(true);
  const bool isMainline = m_data->Template()->m_isMainline;
  // The same flags that ChangeState sets for an available point: only Active on the main line,
  // only On elsewhere.
  SetFlags(!isMainline, isMainline);
  co_await Seconds(length);
  if (isMainline) ShowBlipWhenNext();
  // Returning destroys the effect, so this waits until its last particles are gone.
  co_await While([&] {
    return effect && std::ranges::any_of(effect->GetAllInChildren<Particles>(),
                                         [](const Particles* particles) { return particles->Alive(false); });
  });
  unlocking = false;
}

}  // namespace qorv
