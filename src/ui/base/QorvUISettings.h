// Settings shared by the game's screens and set by the content: template ids of screens, popups and world objects,
// texts, colours and a few distances. QorvSimClient loads them from "Settings/Screens".
#pragma once

#include <vector>

#include "engine/content/TemplateObject.h"
#include "engine/view/Color32.h"
#include "foundation/types/Enums.h"
#include "localisation/LocalizationText.h"

namespace qorv {

class ResourceShowerSettings;

// Each entry: name of the getter, name of the field, default value.
#define QORV_UI_TIDS(TID)                                                      \
  TID(ClickBlockerUITID, m_clickBlockerUITID, 0)                               \
  TID(ReplayEndUITID, m_replayEndUITID, 0)                                     \
  TID(MissionsUITID, m_missionsUITID, 0)                                       \
  TID(EventsUITID, m_eventsUITID, 0)                                           \
  TID(EventsTieredSpenderPopupUITID, m_eventsTieredSpenderPopupUITID, 0)       \
  TID(NewspaperUITID, m_newspaperUITID, 0)                                     \
  TID(EventAcceleratorPopupUITID, m_eventAcceleratorPopupUITID, 0)             \
  TID(ShopTID, m_shopTID, 0)                                                   \
  TID(SafeDetailsPopupTID, m_safeDetailsPopupTID, 0)                           \
  TID(SafeDetailsShopPopupTID, m_safeDetailsShopPopupTID, 0)                   \
  TID(UnitStatDetailsUITID, m_unitStatDetailsUITID, 0)                         \
  TID(ConfirmUITID, m_confirmUITID, 0)                                         \
  TID(PlayerProfileDetailsTID, m_playerProfileDetailsTID, 0)                   \
  TID(LoadingPopupTID, m_loadingPopupTID, 0)                                   \
  TID(ScoutingTimerTID, m_scoutingTimerTID, 0)                                 \
  TID(MailboxUITID, m_mailboxUITID, 0)                                         \
  TID(MapSafeDetailsTID, m_mapSafeDetailsTID, 0)                               \
  TID(TokenRequestPickerTID, m_tokenRequestPickerTID, 0)                       \
  TID(SpeechBubbleUITID, m_speechBubbleUITID, 0)                               \
  TID(RankRewardsDetailsUITID, m_rankRewardsDetailsUITID, 0)                   \
  TID(QuestPendingTID, m_questPendingTID, 0)                                   \
  TID(ArsenalUITID, m_arsenalUITID, 0)                                         \
  TID(RankIncreaseUITID, m_rankIncreaseUITID, 0)                               \
  TID(RegionCompletedUITID, m_regionCompletedUITID, 0)                         \
  TID(CombatGainedTimeUITID, m_combatGainedTimeUITID, 0)                       \
  TID(CombatGainedStarUITID, m_combatGainedStarUITID, 0)                       \
  TID(CombatCinematicHUDTID, m_combatCinematicHUDTID, 0)                       \
  TID(CombatSummaryUITID, m_combatSummaryUITID, 0)                             \
  TID(CrystalInspectionTID, m_crystalInspectionTID, 0)                         \
  TID(PvpMessageUITID, m_pvpMessageUITID, 0)                                   \
  TID(QuestPanelTID, m_questPanelTID, 0)                                       \
  TID(OpenMeteorTID, m_openMeteorTID, 0)                                       \
  TID(OptionsViewTID, m_optionsViewTID, 0)                                     \
  TID(LeaderboardsViewTID, m_leaderboardsViewTID, 0)                           \
  TID(FriendsUITID, m_friendsUITID, 0)                                         \
  TID(LoadingGuildViewTID, m_loadingGuildViewTID, 0)                           \
  TID(GuildSearchUITID, m_guildSearchUITID, 0)                                 \
  TID(GuildChatTID, m_guildChatTID, 0)                                         \
  TID(DonationsReceivedUpdateTID, m_donationsReceivedUpdateTID, 0)             \
  TID(GuildEventNotificationTID, m_guildEventNotificationTID, 0)               \
  TID(ConfirmPVPBrochureTID, m_confirmPVPBrochureTID, 0)                       \
  TID(ResetMeteorPanelTID, m_resetMeteorPanelTID, 0)                           \
  TID(EnablePNPopupTID, m_enablePNPopupTID, 0)                                 \
  TID(DefenseRewardsTID, m_defenseRewardsTID, 0)                               \
  TID(BuildingSelectedUITID, m_buildingSelectedUITID, 0)                       \
  TID(BuildingMoveUITID, m_buildingMoveUITID, 0)                               \
  TID(TownEditHUDUITID, m_townEditHUDUITID, 0)                                 \
  TID(TutorialDialogPopupUITID, m_tutorialDialogPopupUITID, 0)                 \
  TID(RMTPurchasePromptTID, m_rMTPurchasePromptTID, 0)                         \
  TID(TokenActionsUITID, m_tokenActionsUITID, 0)                               \
  TID(CurrencyDetailsPopupUITID, m_currencyDetailsPopupUITID, 0)               \
  TID(EventLeaderboardRewardPopupUITID, m_eventLeaderboardRewardPopupUITID, 0) \
  TID(UnitDetailsShopUITID, m_unitDetailsShopUITID, 0)                         \
  TID(UnitDetailsNoCharUITID, m_unitDetailsNoCharUITID, 0)                     \
  TID(UnitDetailsUITID, m_unitDetailsUITID, 0)                                 \
  TID(SafeOpenUITID, m_safeOpenUITID, 0)                                       \
  TID(HealthbarTID, m_healthbarTID, 0)                                         \
  TID(BuildingLevelTID, m_buildingLevelTID, 0)                                 \
  TID(CombatDragInfoTID, m_combatDragInfoTID, 0)                               \
  TID(HealthUpTID, m_healthUpTID, 0)                                           \
  TID(UnitDetailsStatEntryTID, m_unitDetailsStatEntryTID, 0)                   \
  TID(PvpRankIconLargeTID, m_pvpRankIconLargeTID, 0)                           \
  TID(EquippedCrystalTID, m_equippedCrystalTID, 0)                             \
  TID(DefeatTipsTID, m_defeatTipsTID, 0)                                       \
  TID(DMOfferTokenShowerObjectTID, m_dMOfferTokenShowerObjectTID, 0)           \
  TID(TimedObjectTID, m_timedObjectTID, 0)                                     \
  TID(GooGainTID, m_gooGainTID, 0)                                             \
  TID(FloatTextWorldPopupTID, m_floatTextWorldPopupTID, 0)                     \
  TID(BuildingNameplateTID, m_buildingNameplateTID, 0)                         \
  TID(FloatyTxtTID, m_floatyTxtTID, 0)                                         \
  TID(ArtifactFloatyTxtTID, m_artifactFloatyTxtTID, 0)                         \
  TID(CoinShowerTID, m_coinShowerTID, 918927571)                               \
  TID(TPShowerTID, m_tPShowerTID, 887601149)                                   \
  TID(DustShowerTID, m_dustShowerTID, 0)                                       \
  TID(XPShowerTID, m_xPShowerTID, 1170632403)                                  \
  TID(TokenShowerTID, m_tokenShowerTID, 994736622)                             \
  TID(EventCurrencyShowerTID, m_eventCurrencyShowerTID, 1646579587)            \
  TID(GameObjectShowerTID, m_gameObjectShowerTID, 0)

#define QORV_UI_TEXTS(TEXT)                                              \
  TEXT(SellCrystalText, m_sellCrystalText)                               \
  TEXT(RecycleCrystalText, m_recycleCrystalText)                         \
  TEXT(RemoveCrystalText, m_removeCrystalText)                           \
  TEXT(CrystalInventoryFullText, m_crystalInventoryFullText)             \
  TEXT(CrystalSlotAlreadyEquippedText, m_crystalSlotAlreadyEquippedText) \
  TEXT(EventLockedMapPopupText, m_eventLockedMapPopupText)               \
  TEXT(GooCostTitleText, m_gooCostTitleText)                             \
  TEXT(GooCostDescText, m_gooCostDescText)                               \
  TEXT(GooCostTowerDescText, m_gooCostTowerDescText)                     \
  TEXT(LevelTitleText, m_levelTitleText)                                 \
  TEXT(LevelDescText, m_levelDescText)                                   \
  TEXT(LevelTowerDescText, m_levelTowerDescText)                         \
  TEXT(TokenTitleText, m_tokenTitleText)                                 \
  TEXT(TokenDescText, m_tokenDescText)                                   \
  TEXT(XpTitleText, m_xpTitleText)                                       \
  TEXT(XpDescText, m_xpDescText)                                         \
  TEXT(XpTowerDescText, m_xpTowerDescText)                               \
  TEXT(FactionTitleText, m_factionTitleText)                             \
  TEXT(FactionDescText, m_factionDescText)                               \
  TEXT(FactionTowerDescText, m_factionTowerDescText)                     \
  TEXT(UnitUpgradeTitleText, m_unitUpgradeTitleText)                     \
  TEXT(UnitUpgradeDescText, m_unitUpgradeDescText)                       \
  TEXT(TowerUpgradeTitleText, m_towerUpgradeTitleText)                   \
  TEXT(TowerUpgradeDescText, m_towerUpgradeDescText)                     \
  TEXT(EnablePNText, m_enablePNText)                                     \
  TEXT(SafeDetailsSafeLabel, m_safeDetailsSafeLabel)                     \
  TEXT(MeteorDetailsSafeLabel, m_meteorDetailsSafeLabel)                 \
  TEXT(TokenText, m_tokenText)                                           \
  TEXT(ArtifactText, m_artifactText)                                     \
  TEXT(ArtifactInventoryText, m_artifactInventoryText)                   \
  TEXT(MaxTokenText, m_maxTokenText)                                     \
  TEXT(NeedMoreGoldTitleText, m_needMoreGoldTitleText)                   \
  TEXT(NeedMoreGoldPromptText, m_needMoreGoldPromptText)                 \
  TEXT(NeedMoreDustTitleText, m_needMoreDustTitleText)                   \
  TEXT(NeedMoreDustPromptText, m_needMoreDustPromptText)                 \
  TEXT(LocksmithFullTitleLT, m_locksmithFullTitleText)                   \
  TEXT(LocksmithFullPromptLT, m_locksmithFullPromptText)                 \
  TEXT(ReturnToTownPopupLT, m_returnToTownPopupText)

class QorvUISettings final : public TemplateObject {
  QORV_TYPE(QorvUISettings, TemplateObject)
 public:
  QorvUISettings();
  ~QorvUISettings() override;

#define QORV_TID(Name, field, preset) \
  int32_t Name() const { return field; }
  QORV_UI_TIDS(QORV_TID)
#undef QORV_TID
#define QORV_TEXT(Name, field) \
  const Ref<LocalizationText>& Name() const { return field; }
  QORV_UI_TEXTS(QORV_TEXT)
#undef QORV_TEXT

  const Ref<ResourceShowerSettings>& SpecialTokenShowerSettings() const { return m_specialTokenShowerSettings; }
  const std::vector<Ref<LocalizationText>>& LoadingScreenTipTexts() const { return m_loadingScreenTipTexts; }

  Color32 XPBarNormalColor() const { return m_xPBarNormalColor; }
  Color32 XPBarFullColor() const { return m_xPBarFullColor; }
  Color32 XPBarMaxedColor() const { return m_xPBarMaxedColor; }
  Color GeneralMessageColor() const { return m_generalMessageColor; }
  Color NegativeMessageColor() const { return m_negativeMessageColor; }

  // Distances of cinematic dialogs from the edges of the display, in canvas units. The one from the top is negative.
  float CinematicDialogSideOffset() const { return m_cinematicDialogSideOffset; }
  float CinematicDialogTopOffset() const { return m_cinematicDialogTopOffset; }
  float CinematicDialogBottomOffset() const { return m_cinematicDialogBottomOffset; }

  // Returns the template id of the particle shower for a reward; 0 if the reward has none.
  int32_t GetShowerTID(Enums::RTYPE a_type, bool a_isTownXP, Enums::RARITY a_tokenRarity) const;
  // Returns an empty string if there are no tips.
  std::string GetRandomLoadingScreenTip() const;

 private:
#define QORV_TID(Name, field, preset) int32_t field = preset;
  QORV_UI_TIDS(QORV_TID)
#undef QORV_TID
#define QORV_TEXT(Name, field) Ref<LocalizationText> field;
  QORV_UI_TEXTS(QORV_TEXT)
#undef QORV_TEXT
  Ref<LocalizationText> m_crystalAlreadyEquippedText;
  std::vector<Ref<LocalizationText>> m_loadingScreenTipTexts;
  Ref<ResourceShowerSettings> m_specialTokenShowerSettings;

  Color32 m_xPBarNormalColor{0, 171, 255};
  Color32 m_xPBarFullColor{0, 255, 0};
  Color32 m_xPBarMaxedColor{255, 255, 0};
  Color m_generalMessageColor{Color32(45, 45, 243)};
  Color m_negativeMessageColor{Color32(231, 90, 90)};

  float m_cinematicDialogSideOffset = 331;
  float m_cinematicDialogTopOffset = -125;
  float m_cinematicDialogBottomOffset = 225;
};

}  // namespace qorv
