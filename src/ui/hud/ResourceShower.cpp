#include "ui/hud/ResourceShower.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/math/Chance.h"
#include "foundation/types/Describe.h"
#include "ui/base/Screens.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/widgets/UITween.h"

namespace qorv {

QORV_DESCRIBE(ResourceShower) {}

Event<bool> ResourceShower::OnShowShowerTokens;

namespace {

using RTYPE = Enums::RTYPE;

constexpr const char* c_arsenalTag = "ArsenalButton";

float Seconds60(float a_frames) {
  return a_frames / ResourceShower::NUM_FRAMES_PER_SEC;
}
Vector3 Scattered(const Vector3& a_range) {
  return {Chance::Between(-a_range.x, a_range.x), Chance::Between(-a_range.y, a_range.y),
          Chance::Between(-a_range.z, a_range.z)};
}
ResourceBarPanel* BarOf(RTYPE a_type) {
  return Screens::Bars() ? Screens::Bars()->GetResourceBar(a_type) : nullptr;
}

}  // namespace

// --- Animation ---

void ResourceShower::SetIcons(int32_t a_amount, const ResourceShowerSettings& a_settings) {
  const auto most = static_cast<int32_t>(std::max(1.0f, a_settings.m_maxNumItems));
  m_partsLeft = std::clamp(a_amount, 1, most);
}

// The .tree file contains one icon. Others are copies of it.
SceneObject& ResourceShower::Icon(int32_t a_index) {
  if (a_index < Owner().ChildCount()) return *Owner().Child(a_index);
  return *SceneObject::Clone(*Owner().Child(0), &Owner());
}

void ResourceShower::Fly(int32_t a_index, SceneObject& a_target, const ResourceShowerSettings& a_settings,
                         const std::function<void()>& a_onArrived) {
  const Ref<ResourceShower> self(this);
  const Ref<SceneObject> icon(&Icon(a_index));
  const ResourceShowerBurstSettings& burst = *a_settings.burstSettings;
  const Vector3 aside = Scattered(a_settings.m_startPointOffsetRange);
  if (!burst.active) icon->SetLocalPosition(aside);

  UITweenSequence& flight = UITween::On(icon.Get());
  if (a_settings.m_waitForLoadingScreenHidden) flight.WaitWhile([] { return LoadingScreen::IsHidden(); });
  flight.Wait(static_cast<float>(a_index) * Seconds60(a_settings.m_numFramesToWaitBetweenItems));
  if (burst.active) {
    flight.Call([self, icon] {
      if (self && !self->cancelled) icon->SetActive(true);
    });
    flight.MoveToLocalPosition(aside, Seconds60(burst.numFramesForBurst),
                               Easing::GetEase(Easing::EasingFunc::QuadEaseOut));
    flight.Wait(Seconds60(burst.numFramesToLinger));
  } else {
    flight.Call([self, icon, a_onArrived] {
      if (!self || !self->cancelled) {
        icon->SetActive(true);
        return;
      }
      UITween::Kill(icon.Get());
      a_onArrived();
    });
  }
  flight.MoveToTargetTranform(&a_target, Seconds60(a_settings.m_numFramesToTravel),
                              Easing::GetEase(Easing::EasingFunc::QuadEaseIn));
  flight.Call(a_onArrived);
}

void ResourceShower::Finish() {
  if (const auto onLastIcon = std::exchange(m_onLastIcon, nullptr)) onLastIcon();
  if (const auto onComplete = std::exchange(m_onComplete, nullptr)) onComplete();
  if (std::exchange(m_showeringTokensToArsenal, false)) OnShowShowerTokens.Raise(false);
  Destroy(&Owner());
}

void ResourceShower::OnCreated() {
  // The icons would be visible above the loading screen.
  LoadingScreen::OnOpening.Add(this, [this] {
    Clear();
    Finish();
  });
}

void ResourceShower::OnDestroyed() {
  m_heldBars.clear();
}

void ResourceShower::Clear() {
  cancelled = true;
  ReleaseBars();
  ResourceBarPanel* bar = BarOf(m_resourceType);
  if (!bar) return;
  bar->LockChanges(false);
  bar->UpdateToBeCurrent(false);
}

// --- Resources, experience and tokens ---

void ResourceShower::Init(Enums::RTYPE a_resourceType, int32_t a_amount, int32_t a_finalAmount,
                          ResourceShowerSettings* a_showerSettings, ResourceBarPanel* overrideResBar, bool a_isTownXP,
                          Enums::RARITY a_tokenRarity, std::function<void()> a_onComplete) {
  const ResourceBarPanel* bar = overrideResBar ? overrideResBar : BarOf(a_resourceType);
  Init(bar ? bar->AttractionPoint() : nullptr, a_resourceType, a_amount, a_finalAmount, a_showerSettings,
       overrideResBar, a_isTownXP, a_tokenRarity, std::move(a_onComplete));
}

void ResourceShower::Init(SceneObject* a_target, Enums::RTYPE a_resourceType, int32_t a_amount, int32_t a_finalAmount,
                          ResourceShowerSettings* a_showerSettings, ResourceBarPanel* overrideResBar, bool a_isTownXP,
                          Enums::RARITY a_tokenRarity, std::function<void()> a_onComplete) {
  m_resourceType = a_resourceType;
  m_onComplete = std::move(a_onComplete);
  const bool isToken = a_tokenRarity != Enums::RARITY::NONE;
  if (a_amount < 1 || (a_resourceType == RTYPE::NONE && !a_isTownXP && !isToken)) {
    Finish();
    return;
  }
  if (!a_target || Owner().ChildCount() == 0) {
    Clear();
    Finish();
    return;
  }
  if (a_target->Tag() == c_arsenalTag) {
    m_showeringTokensToArsenal = true;
    OnShowShowerTokens.Raise(true);
  }
  Gain gain;
  gain.kind = a_isTownXP ? Kind::Experience : isToken ? Kind::Tokens : Kind::Resource;
  gain.amount = a_amount;
  gain.overrideBar = overrideResBar;
  const Ref<ResourceShowerSettings> settings =
      a_showerSettings ? Ref<ResourceShowerSettings>(a_showerSettings) : New<ResourceShowerSettings>();
  SetIcons(a_amount, *settings);
  if (gain.kind == Kind::Resource) HoldBars(gain, a_finalAmount, a_showerSettings);

  gain.perIcon = a_amount / m_partsLeft;
  const Ref<ResourceShower> self(this);
  for (int32_t i = 0; i < m_partsLeft; ++i) {
    Fly(i, *a_target, *settings, [self, gain, i] {
      if (self) self->OnIconArrived(gain, i);
    });
  }
}

// Sets the bars back to their value before the gain. The arriving icons increase it again.
void ResourceShower::HoldBars(const Gain& a_gain, int32_t a_finalAmount, const ResourceShowerSettings* a_settings) {
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->CancelAllShowersOfType(m_resourceType, this);
  HoldBar(BarOf(m_resourceType), a_finalAmount - a_gain.amount, a_gain.amount);
  if (a_gain.overrideBar) {
    HoldBar(a_gain.overrideBar.Get(), a_finalAmount - a_gain.amount, a_gain.amount);
  } else if (a_settings && Screens::Bars()) {
    Screens::Bars()->OverlayResourceForSecs(m_resourceType, true, true, Seconds60(a_settings->m_numFramesToTravel) + 1,
                                            false);
  }
}

// If the bar is held by others, it does not display their gains yet. These must not appear now.
void ResourceShower::HoldBar(ResourceBarPanel* a_bar, int32_t a_before, int32_t a_amount) {
  if (!a_bar) return;
  a_bar->LockChanges(false);
  const int32_t start = a_bar->IsHeld() ? std::min(a_bar->CurrentTextValue(), a_before) : a_before;
  m_heldBars.push_back({a_bar, a_bar->Hold(), start + a_amount});
  a_bar->Show(start);
}

void ResourceShower::ReleaseBars() {
  for (const HeldBar& held : std::exchange(m_heldBars, {})) {
    if (held.bar) held.bar->Show(held.sum);
  }
}

void ResourceShower::OnIconArrived(const Gain& a_gain, int32_t a_index) {
  if (!Screens::TopBar() || m_partsLeft == 0) return;
  --m_partsLeft;
  if (m_partsLeft >= 2 && !cancelled) Count(a_gain);
  Icon(a_index).SetActive(false);
  if (m_partsLeft > 0) return;
  if (!cancelled) Complete(a_gain);
  Finish();
}

void ResourceShower::Count(const Gain& a_gain) {
  if (a_gain.overrideBar) a_gain.overrideBar->TriggerIconPulse(a_gain.perIcon);
  TownHUDUI* town = Screens::TownHUD();
  const Ref<TownNameAndLevel>& plate = Screens::TopBar()->TownNameplate();
  if (a_gain.kind == Kind::Tokens) {
    if (town) town->PulseLibraryButtonAnimator();
  } else if (a_gain.kind == Kind::Experience) {
    if (plate) plate->ShowDelayedXPUpdates(a_gain.perIcon, true);
  } else if (ResourceBarPanel* bar = BarOf(m_resourceType)) {
    bar->TriggerIconPulse(a_gain.perIcon);
  }
}

void ResourceShower::Complete(const Gain& a_gain) {
  ReleaseBars();
  TownHUDUI* town = Screens::TownHUD();
  const Ref<TownNameAndLevel>& plate = Screens::TopBar()->TownNameplate();
  ResourceBarPanel* bar = BarOf(m_resourceType);
  if (a_gain.overrideBar) {
    a_gain.overrideBar->TriggerCollectionCompleteAnimation(a_gain.amount);
    if (bar) bar->UpdateToBeCurrent(false);
  } else if (a_gain.kind == Kind::Experience) {
    if (plate) plate->ShowDelayedXPUpdates(true, a_gain.amount, true);
  } else if (a_gain.kind == Kind::Tokens) {
    if (town) town->PulseLibraryButtonAnimator();
  } else if (bar) {
    bar->TriggerCollectionCompleteAnimation(a_gain.amount);
  }
}

// --- Other objects ---

void ResourceShower::Init(SceneObject* a_target, SceneObject* a_gameObject, int32_t a_amount,
                          ResourceShowerSettings* a_showerSettings, std::function<void()> a_onComplete,
                          std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete) {
  if (a_gameObject) a_gameObject->SetParent(&Owner(), Keep::Local);
  Init(a_target, a_amount, a_showerSettings, Ref<Sprite>(), std::move(a_onComplete), std::move(a_onParticleComplete),
       std::move(a_onFinalParticleComplete));
}

void ResourceShower::Init(SceneObject* a_target, const Ref<Sprite>& a_sprite, int32_t a_amount,
                          ResourceShowerSettings* a_showerSettings, std::function<void()> a_onComplete,
                          std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete) {
  if (auto* image = Owner().GetInChildren<Picture>(true)) image->SetSprite(a_sprite);
  Init(a_target, a_amount, a_showerSettings, Ref<Sprite>(), std::move(a_onComplete), std::move(a_onParticleComplete),
       std::move(a_onFinalParticleComplete));
}

void ResourceShower::Init(SceneObject* a_target, int32_t a_spriteTID, int32_t a_amount,
                          ResourceShowerSettings* a_showerSettings, std::function<void()> a_onComplete,
                          std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete) {
  SpriteDisplayData::UpdateImage(Owner().GetInChildren<Picture>(true), a_spriteTID);
  Init(a_target, a_amount, a_showerSettings, Ref<Sprite>(), std::move(a_onComplete), std::move(a_onParticleComplete),
       std::move(a_onFinalParticleComplete));
}

void ResourceShower::Init(SceneObject* a_target, int32_t a_amount, ResourceShowerSettings* a_showerSettings,
                          const Ref<Sprite>& a_overrideSprite, std::function<void()> a_onComplete,
                          std::function<void()> a_onParticleComplete, std::function<void()> a_onFinalParticleComplete) {
  m_onComplete = std::move(a_onComplete);
  if (a_amount <= 0 || !a_target || Owner().ChildCount() == 0) {
    Finish();
    return;
  }
  const Ref<ResourceShowerSettings> settings =
      a_showerSettings ? Ref<ResourceShowerSettings>(a_showerSettings) : New<ResourceShowerSettings>();
  m_onLastIcon = std::move(a_onFinalParticleComplete);
  SetIcons(a_amount, *settings);
  Icon(0).SetActive(true);
  const Ref<ResourceShower> self(this);
  for (int32_t i = 0; i < m_partsLeft; ++i) {
    auto* image = Icon(i).Get<Picture>();
    if (a_overrideSprite && image) image->SetSprite(a_overrideSprite);
    Fly(i, *a_target, *settings, [self, i, a_onParticleComplete] {
      if (!self || !Screens::TopBar() || self->m_partsLeft == 0) return;
      if (!self->cancelled && a_onParticleComplete) a_onParticleComplete();
      --self->m_partsLeft;
      self->Icon(i).SetActive(false);
      if (self->m_partsLeft == 0) self->Finish();
    });
  }
}

QORV_DESCRIBE(TokenShower) {
  QORV_FIELDS(m_rare, m_epic, m_legendary, m_icons);
}

void TokenShower::Init(SceneObject* a_target, Enums::RTYPE a_resourceType, int32_t a_amount, int32_t a_finalAmount,
                       ResourceShowerSettings* a_showerSettings, ResourceBarPanel* overrideResBar, bool a_isTownXP,
                       Enums::RARITY a_tokenRarity, std::function<void()> a_onComplete) {
  SetRarity(a_tokenRarity);
  ResourceShower::Init(a_target, a_resourceType, a_amount, a_finalAmount, a_showerSettings, overrideResBar, a_isTownXP,
                       a_tokenRarity, std::move(a_onComplete));
}

void TokenShower::SetRarity(Enums::RARITY a_rarity) {
  const Ref<Sprite>& look = a_rarity == Enums::RARITY::RARE        ? m_rare
                            : a_rarity == Enums::RARITY::EPIC      ? m_epic
                            : a_rarity == Enums::RARITY::LEGENDARY ? m_legendary
                                                                   : Ref<Sprite>();
  if (!look) return;
  for (const Ref<Picture>& icon : m_icons) {
    if (icon) icon->SetSprite(look);
  }
}

}  // namespace qorv
