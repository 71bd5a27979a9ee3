#include "ui/hud/ResourceHUD.h"

#include <algorithm>
#include <array>
#include <limits>
#include <ranges>

#include "engine/routines/Routine.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Layout.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/hud/OverlayResourceBars.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/widgets/CloseButton.h"
#include "ui/widgets/MoveToPopup.h"

namespace qorv {

QORV_DESCRIBE(ResourceHUD) {
  QORV_FIELDS(m_mainGoldBar, m_mainDustBar, m_mainTPBar, m_gridlayoutGroup);
}

namespace {

void Lift(const Ref<ResourceBarPanel>& a_bar, bool a_lift, bool a_fade) {
  if (!a_bar) return;
  FadeGroup* group = a_bar->OverlayCanvasGroup().Get();
  if (a_lift) {
    MoveToPopup::Popup(group, MoveToPopup::c_untilRemoved, a_fade, true);
  } else {
    MoveToPopup::Remove(group, a_fade, [group = Ref<FadeGroup>(group)] {
      if (auto* rect = group ? group->Get<ScreenRect>() : nullptr) rect->SetAt({0, 0});
    });
  }
}

// Moves a bar that covers the close button of a screen to the left of it, together with all bars to the left of this
// bar.
void StepAside(const std::vector<Ref<ResourceBarPanel>>& a_bars) {
  constexpr float c_gap = 24;
  if (!MainUICanvas::Instance()) return;
  for (const CloseButton* close : MainUICanvas::Instance()->Owner().GetAllInChildren<CloseButton>()) {
    const std::array<Vector3, 4> button = close->Get<ScreenRect>()->Corners();
    const float gap = c_gap * close->Owner().WorldScale().x;
    float covering = std::numeric_limits<float>::lowest();  // right edge of the rightmost bar that covers the button
    for (const Ref<ResourceBarPanel>& panel : a_bars) {
      const std::array<Vector3, 4> bar = panel->OverlayCanvasGroup()->Get<ScreenRect>()->Corners();
      const bool isFree = bar[2].x + gap <= button[0].x || button[2].x + gap <= bar[0].x || bar[2].y <= button[0].y ||
                          button[2].y <= bar[0].y;
      if (!isFree) covering = std::max(covering, bar[2].x);
    }
    for (const Ref<ResourceBarPanel>& panel : a_bars) {
      auto* bar = panel->OverlayCanvasGroup()->Get<ScreenRect>();
      if (bar->Corners()[2].x > covering) continue;
      bar->Owner().SetPosition(bar->Owner().Position() - Vector3{covering + gap - button[0].x, 0, 0});
    }
  }
}

void Lock(const Ref<ResourceBarPanel>& a_bar, bool a_lock) {
  if (a_bar) a_bar->LockChanges(a_lock);
}

}  // namespace

// --- Lifecycle ---

void ResourceHUD::OnCreated() {
  MonoSingleton::OnCreated();
  Display::OnChanged.AddWhileRunning(this, &ResourceHUD::FitDisplay);
  CloseButton::OnHidden.AddWhileRunning(this, &ResourceHUD::FitDisplay);
}

void ResourceHUD::FitDisplay() {
  Start(FitDisplayCR());
}
Routine ResourceHUD::FitDisplayCR() {
  constexpr float c_opening = 0.25f;  // seconds; a new window is smaller until its opening animation has ended
  co_await NextFrame();
  co_await EndOfFrame();  // waits for the new layout of the screens
  KeepCloseButtonFree();
  co_await Seconds(c_opening);
  KeepCloseButtonFree();
}

void ResourceHUD::OnEnabled() {
  if (!m_initComplete) Init();
}

void ResourceHUD::OnFrame() {
  RefreshPlusBtn();
}

void ResourceHUD::Init() {
  const WorldRegionTownNameHUDUI* topBar = Screens::TopBar();
  if (!topBar || !topBar->Initialized()) return;
  m_initComplete = true;
  // Bars that are available from the beginning need no animation when they first appear.
  m_tpRevealed |= canShowTP();
  m_dustRevealed |= canShowDust();
  AdoptCurrentScreenOptions();
}

void ResourceHUD::ResetAfterResync() {
  m_initComplete = false;
  m_overlayingGold = m_overlayingDust = m_overlayingTP = false;
  m_exceptGold = m_exceptDust = m_exceptTP = false;
  m_canShowDust = m_canShowTP = false;
  m_dustRevealed = m_tpRevealed = false;
  for (const Ref<ResourceBarPanel>& bar : Bars()) {
    Lift(bar, false, false);  // the bar may still be above a closed screen
    UIUtils::SetActive(bar, false);
  }
  ReleaseBars();
  Init();
}

// Once the bar is available, the player's data is not checked again.
bool ResourceHUD::canShowDust() {
  if (!m_canShowDust) {
    const PlayerData* player = PlayerData::Current();
    m_canShowDust = player && player->Challenges && player->Challenges->CrystalAccessGranted();
  }
  return m_canShowDust;
}

bool ResourceHUD::canShowTP() {
  if (!m_canShowTP && TutorialManager::HasInstance()) {
    const TutorialManager& tutorials = *TutorialManager::Instance();
    m_canShowTP = tutorials.HasCompletedFinalInitialTutorial() || tutorials.IsTutorialComplete(1044);
  }
  return m_canShowTP;
}

// --- Settings of the open screens ---

void ResourceHUD::AddScreen(OverlayResourceBars* a_screen) {
  RemoveScreenWithoutUpdate(a_screen);
  m_screens.emplace_back(a_screen);
  AdoptCurrentScreenOptions();
  FitDisplay();  // the close button of the new screen may not have its place yet
}

void ResourceHUD::RemoveScreen(OverlayResourceBars* a_screen) {
  RemoveScreenWithoutUpdate(a_screen);
  AdoptCurrentScreenOptions();
}

void ResourceHUD::RemoveScreenWithoutUpdate(OverlayResourceBars* a_screen) {
  std::erase_if(m_screens, [&](const Ref<OverlayResourceBars>& screen) { return screen.Get() == a_screen; });
}

void ResourceHUD::AdoptCurrentScreenOptions() {
  // Message boxes cover the raised bars. If a box itself raises them, they are displayed above it, but ignore taps,
  // because the shop would open below the box.
  const Canvas* asking = m_screens.empty() ? nullptr : m_screens.back()->Owner().GetInParents<Canvas>();
  const SceneObject* lifted = Scenes::FindTag("SpeechBubbleAnchor");
  if (lifted) lifted->Get<Canvas>()->SetEnabled(asking && !asking->IsRoot());
  if (m_screens.empty()) {
    OverlayAll(false, false, false);
  } else {
    const OverlayResourceBars& top = *m_screens.back();
    if (!top.AllowAdoption()) return;
    TutorialOverride = Enums::RTYPE::NONE;
    OverlayResources(top.overlayGold(), top.overlayDust(), top.overlayTP(), false, top.hideGold(), top.hideDust(),
                     top.hideTP());
  }
  KeepCloseButtonFree();
}

// Puts the raised bars back to their places, then moves them aside if necessary. Screens that raise the TP bar have
// room for all bars.
void ResourceHUD::KeepCloseButtonFree() {
  std::vector<Ref<ResourceBarPanel>> raised;
  if (m_overlayingGold) raised.push_back(m_mainGoldBar);
  if (m_overlayingDust) raised.push_back(m_mainDustBar);
  if (m_overlayingTP) raised.push_back(m_mainTPBar);
  if (raised.empty()) return;
  RefreshLayout();
  for (const Ref<ResourceBarPanel>& bar : raised) {
    const Vector3 at = bar->OverlayCanvasGroup()->Owner().Position();
    if (Distance(at, bar->Owner().Position()) < 1) continue;  // raising it again would end its fade-in
    Lift(bar, false, false);
    Lift(bar, true, false);
  }
  if (m_screens.empty() || !m_screens.back()->overlayTP()) StepAside(raised);
}

// Returns true if the screen below the topmost one hides this bar. Other message boxes below it are skipped.
bool ResourceHUD::IsHiddenBelow(bool (OverlayResourceBars::*a_hides)() const) const {
  for (const Ref<OverlayResourceBars>& screen : m_screens | std::views::reverse | std::views::drop(1)) {
    if (!screen->Owner().Get<QorvPlatformMessageBox>()) return (screen.Get()->*a_hides)();
  }
  return false;
}

void ResourceHUD::OverlayAll(bool a_overlay, bool a_fade, bool a_hide) {
  OverlayResources(a_overlay, a_overlay, a_overlay, a_fade, a_hide, a_hide, a_hide);
}

void ResourceHUD::OverlayResources(bool a_overlayGold, bool a_overlayDust, bool a_overlayTP, bool a_fade,
                                   bool a_hideGold, bool a_hideDust, bool a_hideTP) {
  OverlayDust(a_overlayDust, a_fade, a_hideDust);
  OverlayGold(a_overlayGold, a_fade, a_hideGold);
  OverlayTP(a_overlayTP, a_fade, a_hideTP);
}

void ResourceHUD::OverlayGold(bool a_overlay, bool a_fade, bool a_hide) {
  if (m_exceptGold) return;
  const bool hide = a_hide || (!a_overlay && IsHiddenBelow(&OverlayResourceBars::hideGold));
  UIUtils::SetActive(m_mainGoldBar, a_fade || a_overlay || !hide);
  if (m_overlayingGold == a_overlay) return;
  m_overlayingGold = a_overlay;
  Lift(m_mainGoldBar, a_overlay, a_fade);
}

void ResourceHUD::OverlayDust(bool a_overlay, bool a_fade, bool a_hide) {
  if (m_exceptDust) return;
  const bool hide = a_hide || (!a_overlay && IsHiddenBelow(&OverlayResourceBars::hideDust));
  const bool isSeen = canShowDust() && (a_fade || a_overlay || !hide);
  UIUtils::SetActive(m_mainDustBar, TutorialOverride == Enums::RTYPE::DUST || isSeen);
  if (m_overlayingDust == a_overlay || (a_overlay && !canShowDust())) return;
  m_overlayingDust = a_overlay;
  if (a_overlay) UIUtils::SetActive(m_mainDustBar, true);
  Lift(m_mainDustBar, a_overlay, a_fade);
  if (!a_overlay || m_dustRevealed) return;

  // The bar must first be revealed at its normal place.
  m_dustRevealed = true;
  OverlayAll(false, false, false);
  RefreshLayout();
  AdoptCurrentScreenOptions();
  if (m_mainDustBar) m_mainDustBar->TriggerRevealAnimation();
}

void ResourceHUD::OverlayTP(bool a_overlay, bool a_fade, bool a_hide) {
  if (m_exceptTP) return;
  const bool hide = a_hide || (!a_overlay && IsHiddenBelow(&OverlayResourceBars::hideTP));
  const bool isSeen = canShowTP() && (a_fade || a_overlay || !hide);
  UIUtils::SetActive(m_mainTPBar, TutorialOverride == Enums::RTYPE::TP || isSeen);
  if (m_overlayingTP == a_overlay || (a_overlay && !canShowTP())) return;
  m_overlayingTP = a_overlay;
  Lift(m_mainTPBar, a_overlay, a_fade);
  if (!a_overlay || m_tpRevealed) return;
  m_tpRevealed = true;
  if (m_mainTPBar) m_mainTPBar->TriggerRevealAnimation();
}

void ResourceHUD::OverlayResourceForSecs(Enums::RTYPE a_type, bool a_fadeIn, bool a_fadeOut, float a_seconds,
                                         bool a_hide) {
  Start(OverlayForSecsCR(a_type, a_fadeIn, a_fadeOut, a_seconds, a_hide));
}

Routine ResourceHUD::OverlayForSecsCR(Enums::RTYPE a_type, bool a_fadeIn, bool a_fadeOut, float a_seconds,
                                      bool a_hide) {
  struct Kind {
    void (ResourceHUD::*overlay)(bool, bool, bool);
    bool ResourceHUD::* isLifted;
    bool ResourceHUD::* isExcepted;
    bool (OverlayResourceBars::*isWanted)() const;
    bool (OverlayResourceBars::*isHidden)() const;
  };
  static constexpr Kind c_gold{&ResourceHUD::OverlayGold, &ResourceHUD::m_overlayingGold, &ResourceHUD::m_exceptGold,
                               &OverlayResourceBars::overlayGold, &OverlayResourceBars::hideGold};
  static constexpr Kind c_dust{&ResourceHUD::OverlayDust, &ResourceHUD::m_overlayingDust, &ResourceHUD::m_exceptDust,
                               &OverlayResourceBars::overlayDust, &OverlayResourceBars::hideDust};
  static constexpr Kind c_tp{&ResourceHUD::OverlayTP, &ResourceHUD::m_overlayingTP, &ResourceHUD::m_exceptTP,
                             &OverlayResourceBars::overlayTP, &OverlayResourceBars::hideTP};
  const Kind* kind = a_type == Enums::RTYPE::GOLD   ? &c_gold
                     : a_type == Enums::RTYPE::DUST ? &c_dust
                     : a_type == Enums::RTYPE::TP   ? &c_tp
                                                    : nullptr;
  if (!kind) co_return;
  if (!(this->*kind->isLifted)) {
    (this->*kind->overlay)(true, a_fadeIn, a_hide);
    KeepCloseButtonFree();
  }
  this->*kind->isExcepted = true;
  co_await Seconds(a_seconds);
  this->*kind->isExcepted = false;
  const OverlayResourceBars* top = m_screens.empty() ? nullptr : m_screens.back().Get();
  if (top && (top->*kind->isWanted)()) co_return;
  // If a fight has begun in the meantime, the bar must be hidden instead of returning to its place.
  const bool isFighting = Screens::TopBar() && Screens::TopBar()->HiddenForCombat();
  const bool isHidden = isFighting || (top && (top->*kind->isHidden)()) || IsHiddenBelow(kind->isHidden);
  (this->*kind->overlay)(false, a_fadeOut && !isHidden, a_hide || isHidden);
}

// --- Bars ---

std::array<Ref<ResourceBarPanel>, 3> ResourceHUD::Bars() const {
  return {m_mainGoldBar, m_mainDustBar, m_mainTPBar};
}

ResourceBarPanel* ResourceHUD::GetResourceBar(Enums::RTYPE a_type) const {
  switch (a_type) {
    case Enums::RTYPE::GOLD:
      return m_mainGoldBar.Get();
    case Enums::RTYPE::DUST:
      return m_mainDustBar.Get();
    case Enums::RTYPE::TP:
      return m_mainTPBar.Get();
    default:
      return nullptr;
  }
}

void ResourceHUD::LockResourceChanges(bool a_value, Enums::RTYPE a_type) {
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::DUST, Enums::RTYPE::TP}) {
    if (a_type == type || a_type == Enums::RTYPE::NONE) Lock(GetResourceBar(type), a_value);
  }
}

void ResourceHUD::LockResourceChanges(bool a_lockTP, bool a_lockGold, bool a_lockDust) {
  Lock(m_mainTPBar, a_lockTP);
  Lock(m_mainGoldBar, a_lockGold);
  Lock(m_mainDustBar, a_lockDust);
}

void ResourceHUD::LockResourceChangesExcept(bool a_value, Enums::RTYPE a_type) {
  if (a_type == Enums::RTYPE::FOOD) return;
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::DUST, Enums::RTYPE::TP}) {
    if (a_type != type) Lock(GetResourceBar(type), a_value);
  }
}

void ResourceHUD::ReleaseBars() {
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::DUST, Enums::RTYPE::TP}) {
    if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->CancelAllShowersOfType(type, nullptr);
    if (ResourceBarPanel* bar = GetResourceBar(type)) bar->ReleaseHolders();
  }
}

void ResourceHUD::UpdateSAFEIndicators(bool /*a_maxStorageUpdate*/, bool a_lerpValues) {
  if (!canShowTP()) UIUtils::SetActive(m_mainTPBar, false);
  if (!canShowDust()) UIUtils::SetActive(m_mainDustBar, false);
  // Also updates hidden bars, so that they have the right value when they are shown.
  for (const Ref<ResourceBarPanel>& bar : Bars()) {
    if (bar) bar->UpdateToBeCurrent(a_lerpValues);
  }
}

void ResourceHUD::SetResourcesInteractable(bool a_interactable) {
  for (const Ref<ResourceBarPanel>& bar : Bars()) {
    if (bar) bar->SetInteractable(a_interactable);
  }
}

void ResourceHUD::HideForFollowCam(bool a_hide) {
  UIUtils::SetActive(m_mainGoldBar, !a_hide);
  UIUtils::SetActive(m_mainTPBar, !a_hide && canShowTP());
  UIUtils::SetActive(m_mainDustBar, !a_hide && canShowDust());
}

void ResourceHUD::RefreshLayout() {
  if (!m_gridlayoutGroup) return;
  if (auto* rect = m_gridlayoutGroup->Get<ScreenRect>()) Layout::RebuildNow(*rect);
}

// --- Tutorials ---

void ResourceHUD::TutorialShowResources(bool a_show) {
  UIUtils::SetActive(m_mainGoldBar, a_show);
  UIUtils::SetActive(m_mainDustBar, a_show && canShowDust());
  UIUtils::SetActive(m_mainTPBar, a_show);
}

void ResourceHUD::TutorialShowResourceBar(Enums::RTYPE a_type, bool a_show) {
  if (a_show) TutorialOverride = a_type;
  ResourceBarPanel* bar = GetResourceBar(a_type);
  if (!bar) return;
  const bool isSeen = a_show && (a_type != Enums::RTYPE::DUST || canShowDust());
  bar->Owner().SetActive(isSeen);
  if (!isSeen) return;
  if (a_type == Enums::RTYPE::DUST) OverlayDust(false, false, false);
  if (a_type == Enums::RTYPE::TP) OverlayTP(false, false, false);
  if (a_type == Enums::RTYPE::GOLD) OverlayGold(false, false, false);
  RefreshLayout();
}

void ResourceHUD::TutorialShowResourcePlusBtn(bool a_show) {
  m_showsPlusBtn = a_show;
  RefreshPlusBtn();
}
// During a tutorial, the buttons are hidden because they do not open the shop.
void ResourceHUD::RefreshPlusBtn() {
  const bool isShown = m_showsPlusBtn && !TutorialManager::ActiveTutorial();
  for (const Ref<ResourceBarPanel>& bar : Bars()) {
    if (bar) bar->SetPlusBtnActive(isShown);
  }
}

void ResourceHUD::ShowResourcePlusBtn(bool a_show) {
  if (!TutorialManager::ActiveTutorial()) TutorialShowResourcePlusBtn(a_show);
}

CheckedPointer<ResourceHUD> Screens::Bars() {
  return ResourceHUD::HasInstance() ? ResourceHUD::Instance() : nullptr;
}

}  // namespace qorv
