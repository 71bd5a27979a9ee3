// The weekly safe of the player's guild: the crate that he has won, how far the running week is, or when the next one
// begins. Below it stands what the safe of this tier and of the next holds; each of these panels is a view, too.
//
// The hub opens it as a popup, and has a small one on its page.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/Component.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class Animator;
class GuildSafe;
class GuildSafePackage;
class Label;
class LayoutGroup;
class LocalizedText;
class LootAmountsTemplate;
class LootTableRewards;
class Picture;
class PlayerGuildSafe;
class Routine;
class SafeTemplate;
class Sprite;

class GuildSafeView final : public Component {
  QORV_TYPE(GuildSafeView, Component)
 public:
  GuildSafeView();
  ~GuildSafeView() override;

  // With the mascot; none when there is no such screen.
  static GuildSafeView* Open(int32_t a_tid);

  std::function<void()> del_ProgressAnimationComplete;

  void ShowPopup(bool a_show);
  // What a safe holds; either may be none.
  void SetupInfoPanel(SafeTemplate* a_safe, LootAmountsTemplate* a_amounts);
  // Until the next week begins, or while this one runs until it ends.
  static TimeSpan TimeToTell(const GuildSafe& a_safe);

  // --- Stars that arrive one by one ---
  void InitForProgressAnimation(int32_t a_contribution);  // so many are not shown yet
  void AnimateStarImpact();                               // one more
  void AnimateContributionProgress();                     // all at once, in a second
  Vector3 GetStarImpactPosition() const;

  // --- Its buttons ---
  void OnCollectSafeClicked();
  void OnCloseGuildSafeInfoPopupClicked();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Contents {
    SafeTemplate* safe = nullptr;
    LootAmountsTemplate* amounts = nullptr;
  };

  void OnGuildSafeUpdated();
  void OnOpenSafeShown(bool a_shown);
  void OnSafeOpened(bool a_isOpen);
  void UpdateView();
  void ShowCrate(const PlayerGuildSafe& a_crate);
  void ShowWeek(const GuildSafe& a_safe);
  void ShowProgress(const GuildSafe& a_safe);
  void ShowPicture(const GuildSafe& a_safe, bool a_isWaiting);
  void ShowStars(int32_t a_shown, int32_t a_target, float a_fill, bool a_isMaxed);
  void ShowPanels(const Contents& a_now, const Contents& a_next);
  void UpdateTime();
  Routine UpdateTimeCR();
  Routine AnimateProgressCR(float a_seconds);
  Routine DestroyLaterCR();
  void OnRewards(LootTableRewards* a_rewards, const Ref<SafeTemplate>& a_safe, int32_t a_level);

  // Set in the tree.
  Ref<Animator> m_animator;
  Ref<Picture> m_safeImage;
  Ref<Animator> m_safeImageAnimator;
  Ref<Sprite> m_noSafeSprite;
  Ref<Label> m_safeNameText;
  Ref<Label> m_timeLeft;
  Ref<Label> m_timeToNextEvent;
  Ref<Label> m_tierText;
  Ref<Picture> m_progressBarStarIcon;
  Ref<Label> m_starsText;
  Ref<Picture> m_starsFillImage;
  Ref<LocalizedText> m_exclusionText;
  Ref<SceneObject> m_WaitingForEventGO;
  Ref<SceneObject> m_ProgressGO;
  Ref<SceneObject> m_CollectSafeGO;
  Ref<Animator> m_ProgressImpactAnimator;
  Ref<LayoutGroup> m_mainHLG;
  Ref<GuildSafeView> m_currentTierDetails;
  Ref<GuildSafeView> m_nextTierDetails;
  Ref<LocalizedText> m_goldRangeText;
  Ref<LocalizedText> m_tpRangeText;
  Ref<Label> m_numTokensText;
  Ref<SceneObject> m_tierZeroGO;
  Ref<SceneObject> m_regularItemsGO;
  Ref<SceneObject> m_extraTokensGO;
  Ref<Label> m_numRareTokensText;
  Ref<Label> m_numEpicTokensText;
  Ref<Label> m_numLegendaryTokensText;

  int32_t m_withheldContribution = 0;
  Ref<GuildSafePackage> m_cachedSafe;
};

}  // namespace qorv
