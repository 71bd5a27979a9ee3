#include "ui/guild/GuildSafeView.h"

#include <algorithm>

#include "analytics/events/QorvAnalytics.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/TimeUtility.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/GuildSafeManager.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/CollectedRewards.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(GuildSafeView) {
  QORV_FIELDS(m_animator, m_safeImage, m_safeImageAnimator, m_noSafeSprite, m_safeNameText, m_timeLeft,
              m_timeToNextEvent, m_tierText, m_progressBarStarIcon, m_starsText, m_starsFillImage, m_exclusionText,
              m_WaitingForEventGO, m_ProgressGO, m_CollectSafeGO, m_ProgressImpactAnimator, m_mainHLG,
              m_currentTierDetails, m_nextTierDetails, m_goldRangeText, m_tpRangeText, m_numTokensText, m_tierZeroGO,
              m_regularItemsGO, m_extraTokensGO, m_numRareTokensText, m_numEpicTokensText, m_numLegendaryTokensText);
  QORV_METHODS(OnCollectSafeClicked, OnCloseGuildSafeInfoPopupClicked, AnimateStarImpact, AnimateContributionProgress);
}

static constexpr float c_closingSeconds = 0.5f;

GuildSafeView::GuildSafeView() = default;
GuildSafeView::~GuildSafeView() = default;

static bool IsExcluded(const GuildSafe& a_safe) {
  return a_safe.PlayerIsExcluded(GuildManager::LocalPlayerHandleID());
}
static bool IsResting(const GuildSafe& a_safe) {
  return a_safe.State() == GuildSafe::TimerState::INACTIVE;
}
static void SetWords(const Ref<Label>& a_label, std::string a_text) {
  if (a_label) a_label->SetText(std::move(a_text));
}
static void SetRow(const Ref<Label>& a_label, bool a_isShown, std::string a_text) {
  if (!a_label) return;
  UIUtils::SetActive(Ref(a_label->Owner().Parent()), a_isShown);
  a_label->SetText(std::move(a_text));
}

// --- Opening and closing ---

void GuildSafeView::OnCreated() {
  QorvGuildManager::OnGuildSafeUpdated.AddWhileRunning(this, &GuildSafeView::OnGuildSafeUpdated);
  SafeOpenUI::OnFadeInOutPeak.AddWhileRunning(this, &GuildSafeView::OnOpenSafeShown);
  SafeOpenUI::OnOpened.AddWhileRunning(this, &GuildSafeView::OnSafeOpened);
}
void GuildSafeView::OnEnabled() {
  OnGuildSafeUpdated();
  Start(UpdateTimeCR());
}
void GuildSafeView::OnDisabled() {
  m_cachedSafe = nullptr;
  StopAll();
}

static void ShowMascot(bool a_shows, float a_seconds) {
  if (!UIRenderTextureCamera::HasInstance()) return;
  UIRenderTextureCamera::Instance()->ShowDidi(a_shows, a_seconds, false, false);
}

GuildSafeView* GuildSafeView::Open(int32_t a_tid) {
  MainUICanvas* canvas = MainUICanvas::Instance();
  auto* popup = canvas ? canvas->LoadAndInstantiateTID<GuildSafeView>(a_tid) : nullptr;
  if (!popup) return nullptr;
  ShowMascot(true, 0);
  popup->ShowPopup(true);
  return popup;
}
void GuildSafeView::ShowPopup(bool a_show) {
  UIUtils::SetBool(m_animator, "Show", a_show);
}
void GuildSafeView::OnCloseGuildSafeInfoPopupClicked() {
  ShowPopup(false);
  Start(DestroyLaterCR());
}
Routine GuildSafeView::DestroyLaterCR() {
  co_await Seconds(c_closingSeconds);
  ShowMascot(false, c_closingSeconds);
  Destroy(&Owner());
}

void GuildSafeView::OnGuildSafeUpdated() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  m_cachedSafe = guilds ? guilds->GuildSafeInfo() : nullptr;
  UpdateView();
}

// --- Content ---

void GuildSafeView::UpdateView() {
  // Nested instances are filled by the one that contains them.
  if (!m_cachedSafe || (!m_WaitingForEventGO && !m_ProgressGO && !m_CollectSafeGO)) return;
  const PlayerGuildSafe* crate = m_cachedSafe->PlayerSafe.Get();
  if (crate && crate->CanBeOpened()) {
    ShowCrate(*crate);
  } else if (m_cachedSafe->GuildSafe) {
    ShowWeek(*m_cachedSafe->GuildSafe);
  }
  UpdateTime();
}

void GuildSafeView::ShowCrate(const PlayerGuildSafe& a_crate) {
  UIUtils::SetActive(m_WaitingForEventGO, false);
  UIUtils::SetActive(m_ProgressGO, false);
  UIUtils::SetActive(m_CollectSafeGO, true);
  SafeTemplate* safe = a_crate.SafeTemplate();
  ShowPanels({safe, a_crate.AmountsTemplate()}, {});
  if (safe) UIUtils::SetText(m_safeNameText, safe->DisplayName);
  if (!m_safeImage) return;
  if (safe) SpriteDisplayData::UpdateImage(m_safeImage, safe->GetIcon());
  SetRow(m_tierText, true, Fill("{0} / {1}", a_crate.Tier(), GuildSafeManager::Get().GetGuildSafeMaxTier()));
  m_safeImage->SetColor(Color::White);
  UIUtils::SetActive(m_safeImage, true);
  UIUtils::SetEnabled(m_safeImageAnimator, m_CollectSafeGO && m_CollectSafeGO->Active());
}

void GuildSafeView::ShowWeek(const GuildSafe& a_safe) {
  const bool isExcluded = IsExcluded(a_safe);
  const bool isWaiting = IsResting(a_safe) || a_safe.IsComplete() || isExcluded;
  UIUtils::SetActive(m_WaitingForEventGO, isWaiting);
  UIUtils::SetActive(m_ProgressGO, !isWaiting);
  UIUtils::SetActive(m_CollectSafeGO, false);
  ShowPicture(a_safe, isWaiting);
  const SafeTemplate* reached = a_safe.GetGuildSafeTemplate();
  const SafeTemplate* named = reached ? reached : a_safe.GetFirstTierGuildSafeTemplate();
  if (named) UIUtils::SetText(m_safeNameText, named->DisplayName);
  UIUtils::SetActive(m_exclusionText, isExcluded);
  if (isExcluded) {
    static constexpr const char* c_days[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                             "Thursday", "Friday", "Saturday"};
    const DateTime begin = IsResting(a_safe) ? a_safe.EndTime() : a_safe.StartTime();
    UIUtils::SetMadlibArgs(m_exclusionText, "DAY", Value(c_days[static_cast<int>(begin.DayOfWeek())]), true);
  }
  if (isWaiting) {
    SetRow(m_tierText, false, "");
  } else {
    ShowProgress(a_safe);
  }
  const PlayerData* player = PlayerData::Current();
  const int32_t band = player && player->PvP ? player->PvP->CurrentBandID() : 0;
  ShowPanels({a_safe.GetCurrentGuildSafeTemplate(), a_safe.GetCurrentTierAmountsTemplate(band)},
             {a_safe.GetNextGuildSafeTemplate(), a_safe.GetNextTierAmountsTemplate(band)});
}

void GuildSafeView::ShowPicture(const GuildSafe& a_safe, bool a_isWaiting) {
  if (!m_safeImage) return;
  const bool isHidden = a_isWaiting && m_WaitingForEventGO;
  const SafeTemplate* reached = a_safe.GetGuildSafeTemplate();
  const SafeTemplate* first = a_safe.GetFirstTierGuildSafeTemplate();
  if (!isHidden && !reached && m_noSafeSprite) {
    m_safeImage->SetSprite(m_noSafeSprite);
  } else if (!isHidden && (reached || first)) {
    SpriteDisplayData::UpdateImage(m_safeImage, (reached ? reached : first)->GetIcon());
  }
  m_safeImage->SetColor(isHidden ? Color{0, 0, 0, 0} : Color::White);
  UIUtils::SetActive(m_safeImage, !isHidden);
  UIUtils::SetEnabled(m_safeImageAnimator, !isHidden && m_CollectSafeGO && m_CollectSafeGO->Active());
}

void GuildSafeView::ShowProgress(const GuildSafe& a_safe) {
  const int32_t shown = a_safe.StarsEarned() - m_withheldContribution;
  const int32_t tier = m_withheldContribution == 0 ? a_safe.GetTier() : a_safe.GetTierForStars(shown);
  const int32_t max = a_safe.GetMaxTier();
  const bool isMaxed = tier == max;
  const int32_t target = isMaxed ? GuildSafeManager::Get().GetRequiredStarsForGuildSafeTier(tier)
                                 : a_safe.GetStarsForNextDisplayTier(shown);
  SetRow(m_tierText, true, Fill("{0} / {1}", tier, max));
  ShowStars(shown, target, target > 0 ? static_cast<float>(shown) / static_cast<float>(target) : 1, isMaxed);
}
void GuildSafeView::ShowStars(int32_t a_shown, int32_t a_target, float a_fill, bool a_isMaxed) {
  SetWords(m_starsText, Fill("{0} / {1}", a_shown, a_target));
  if (!m_starsFillImage) return;
  const QorvUISettings& looks = GameSettings::Screens();
  m_starsFillImage->SetFillAmount(a_fill);
  m_starsFillImage->SetColor(Color(a_isMaxed    ? looks.XPBarMaxedColor()
                                   : a_fill < 1 ? looks.XPBarNormalColor()
                                                : looks.XPBarFullColor()));
}

void GuildSafeView::ShowPanels(const Contents& a_now, const Contents& a_next) {
  constexpr float c_overlap = -106;
  const bool hasNext = a_next.safe && a_next.amounts;
  UIUtils::SetActive(m_nextTierDetails, hasNext);
  if (hasNext && m_nextTierDetails) m_nextTierDetails->SetupInfoPanel(a_next.safe, a_next.amounts);
  if (m_mainHLG) {
    Insets padding = m_mainHLG->Padding();
    padding.right = hasNext ? c_overlap : 0;
    m_mainHLG->SetPadding(padding);
  }
  if (m_currentTierDetails) m_currentTierDetails->SetupInfoPanel(a_now.safe, a_now.amounts);
}

// --- Contents of a safe ---

void GuildSafeView::SetupInfoPanel(SafeTemplate* a_safe, LootAmountsTemplate* a_amounts) {
  UIUtils::SetActive(m_tierZeroGO, !a_amounts);
  UIUtils::SetActive(m_regularItemsGO, a_amounts != nullptr);
  UIUtils::SetActive(m_extraTokensGO, a_amounts != nullptr);
  if (!a_amounts) return;
  SafeContents::ShowRange(m_goldRangeText, *a_amounts, Enums::RTYPE::GOLD, 0);
  int32_t total = a_amounts->m_totalTokens;
  int32_t rare = a_amounts->m_rarity >= Enums::RARITY::RARE ? a_amounts->m_rareTokens : 0;
  int32_t epic = a_amounts->m_rarity >= Enums::RARITY::EPIC ? a_amounts->m_epicTokens : 0;
  int32_t legendary = a_amounts->m_rarity >= Enums::RARITY::LEGENDARY ? a_amounts->m_legendaryTokens : 0;
  if (a_safe && a_amounts->m_crystals == 0) {  // SafeContents counts crystals as tokens
    const SafeContents contents(*a_safe, *a_amounts);
    total = contents.total;
    rare = contents.rare;
    epic = contents.epic;
    legendary = contents.legendary;
  }
  SetRow(m_numTokensText, total > 0, Fill("x{0}", total));
  SetRow(m_numRareTokensText, rare > 0, Fill("x{0}", rare));
  SetRow(m_numEpicTokensText, epic > 0, Fill("x{0}", epic));
  SetRow(m_numLegendaryTokensText, legendary > 0, Fill("x{0}", legendary));
  UIUtils::SetActive(m_extraTokensGO, rare > 0 || epic > 0 || legendary > 0);
}

// --- Remaining time ---

TimeSpan GuildSafeView::DisplayedTimeRemaining(const GuildSafe& a_safe) {
  constexpr int c_week = 7;
  if (IsResting(a_safe)) return a_safe.TimeRemaining();
  if (IsExcluded(a_safe)) {
    const int begin = static_cast<int>(a_safe.StartTime().DayOfWeek());
    const int end = static_cast<int>(a_safe.EndTime().DayOfWeek());
    return a_safe.TimeRemaining() + TimeSpan::FromDays((begin - end + c_week) % c_week);
  }
  if (!a_safe.IsComplete()) return a_safe.TimeRemaining();
  return a_safe.StartTime() + TimeSpan::FromDays(c_week) - TimeUtility::Server();
}

void GuildSafeView::UpdateTime() {
  const GuildSafe* safe = m_cachedSafe ? m_cachedSafe->GuildSafe.Get() : nullptr;
  if (!safe) return;
  const auto isSeen = [](const Ref<Label>& a_text) { return a_text && a_text->Owner().Shown(); };
  const bool isRunning = !IsResting(*safe) && !IsExcluded(*safe);
  if (isRunning && !m_timeLeft) return;
  if (isRunning && isSeen(m_timeLeft)) {
    LocSettings::Current().FormatWithTime(m_timeLeft, safe->TimeRemaining());
  } else if (isSeen(m_timeToNextEvent)) {
    LocSettings::Current().FormatWithTime(m_timeToNextEvent, DisplayedTimeRemaining(*safe));
  }
}
Routine GuildSafeView::UpdateTimeCR() {
  while (true) {
    UpdateTime();
    co_await RealSeconds(1);
  }
}

// --- Opening the safe ---

void GuildSafeView::OnCollectSafeClicked() {
  const Ref<PlayerGuildSafe> crate = m_cachedSafe ? m_cachedSafe->PlayerSafe : nullptr;
  if (!crate || SafeOpenUI::IsOpen()) return;
  if (!crate->CanBeOpened()) return UpdateView();  // it has expired while it was shown
  const Ref<SafeTemplate> safe(crate->SafeTemplate());
  const LootAmountsTemplate* amounts = crate->AmountsTemplate();
  const int32_t level = amounts ? amounts->m_level : 0;
  SafeOpenUI::OpenSafePreview(CollectedRewards::KindOf(safe));
  crate->GetRewards(
      [self = Ref(this), safe, level](LootTableRewards* a_rewards) { OnRewards(self, a_rewards, safe, level); });
}
void GuildSafeView::OnRewards(const Ref<GuildSafeView>& a_view, LootTableRewards* a_rewards,
                              const Ref<SafeTemplate>& a_safe, int32_t a_level) {
  if (!a_rewards) {
    return SafeOpenUI::CloseSafeOpen();
  }
  if (QorvGuildManager* guilds = QorvGuildManager::Instance()) guilds->OnSafeOpened();
  if (a_safe) QorvAnalytics::SafeOpen(a_safe->TemplateID, -1, -1);
  const auto onClosed = [self = a_view] {
    if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->UpdateSAFEIndicators(false, false);
    SafeOpenUI::CloseSafeOpen();
    if (self) self->UpdateView();
  };
  SafeOpenUI::OpenSafeOpen(a_rewards, a_safe, onClosed, CollectedRewards::KindOf(a_safe), a_level);
}
void GuildSafeView::OnOpenSafeShown(bool a_shown) {
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->OverlayTownNameplate(!a_shown, true, false);
}

// SafeOpenUI replaces the mascot, so show it again.
void GuildSafeView::OnSafeOpened(bool a_isOpen) {
  if (!a_isOpen && m_animator) ShowMascot(true, 0);
}

// --- Animation of new stars ---

Vector3 GuildSafeView::GetStarImpactPosition() const {
  if (m_progressBarStarIcon) return m_progressBarStarIcon->Owner().Position();
  if (m_starsText) return m_starsText->Owner().Position();
  return m_ProgressGO ? m_ProgressGO->Position() : Owner().Position();
}

void GuildSafeView::InitForProgressAnimation(int32_t a_contribution) {
  m_withheldContribution = a_contribution;
  UpdateView();
}
void GuildSafeView::AnimateStarImpact() {
  if (!Owner().Shown()) return;
  if (!m_ProgressImpactAnimator) return AnimateContributionProgress();
  UIUtils::SetTrigger(m_ProgressImpactAnimator, "Impact");
  if (m_withheldContribution <= 0) return;
  --m_withheldContribution;
  UpdateView();
}
void GuildSafeView::AnimateContributionProgress() {
  if (Owner().Shown()) Start(AnimateProgressCR(1));
}

Routine GuildSafeView::AnimateProgressCR(float a_seconds) {
  const Ref<GuildSafe> safe = m_cachedSafe ? m_cachedSafe->GuildSafe : nullptr;
  if (safe) {
    const float delta = static_cast<float>(m_withheldContribution);
    const float start = static_cast<float>(safe->StarsEarned()) - delta;
    const int32_t next = safe->GetStarsForNextTier();
    const bool isMaxed = next == -1;
    const int32_t target =
        isMaxed ? GuildSafeManager::Get().GetRequiredStarsForGuildSafeTier(safe->GetMaxTier()) : next;
    const double begin = Clock::Game();
    while (true) {
      const float share = a_seconds > 0 ? std::min(static_cast<float>(Clock::Game() - begin) / a_seconds, 1.0f) : 1;
      const float stars = start + share * delta;
      const float fill = isMaxed || target <= 0 ? 1 : stars / static_cast<float>(target);
      ShowStars(static_cast<int32_t>(stars), target, fill, isMaxed);
      if (share >= 1) break;
      co_await NextFrame();
    }
  }
  m_withheldContribution = 0;
  if (del_ProgressAnimationComplete) del_ProgressAnimationComplete();
  UpdateView();
}

}  // namespace qorv
