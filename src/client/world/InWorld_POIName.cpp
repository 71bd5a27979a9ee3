#include "client/world/InWorld_POIName.h"

#include <array>
#include <utility>

#include "client/world/POIInfoView.h"
#include "client/world/POINode.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/Account.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/InWorldPlace.h"
#include "ui/hud/BarHold.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeDetailsPopupUI.h"

namespace qorv {

QORV_DESCRIBE(InWorld_POIName) {
  QORV_FIELDS(m_POINameText, m_UnlockLevelText, m_LeftStarFull, m_MiddleStarFull, m_RightStarFull, m_MeteorCanvas,
              m_MeteorImg, m_MeteorLvlText, m_lockImg, m_lockButton, m_safeImg, m_mapOffsetPosition, m_StarContainer,
              m_StarContainerCanvas, m_notificationIconGO, m_rectTransform, m_lockTextObject, m_lockText);
  QORV_METHODS(OnSafeImageClicked, OnClickedLock, DestroySafeDetails);
}

QORV_DESCRIBE(InWorld_POILevelRequirement) {
  QORV_FIELDS(m_level, m_rectTransform, m_levelPlateIcon, m_Canvas);
  QORV_METHODS(OnClick);
}

using RARITY = Enums::RARITY;
using RTYPE = Enums::RTYPE;

InWorld_POIName::InWorld_POIName() = default;
InWorld_POIName::~InWorld_POIName() = default;

void InWorld_POIName::Init(Ref<POINode> a_node) {
  m_data = std::move(a_node);
}
POINode* InWorld_POIName::Data() const {
  return m_data.Get();
}

void InWorld_POIName::Clear() {
  ShowLock(false);
  SetPOIName("");
  SetStars(-1);
  SetSafe(nullptr);
  SetMeteorReward(-1, 0, "", -1, -1, -1);
  SetNotif(-1, -1);
  UIUtils::SetActive(m_lockTextObject, false);
}

void InWorld_POIName::OnStarted() {
  if (!m_nameSet) SetPOIName("");
}
void InWorld_POIName::OnEnabled() {
  if (m_streamResources) StreamWinnings();
}
static void PlaceAbove(SceneObject& a_label, const std::optional<WeakRef<SceneObject>>& a_target) {
  const Ref<SceneObject> target = a_target ? a_target->Target() : nullptr;
  if (!target) return;
  PlaceOnCanvas(a_label, target->Position());
  const ScreenRect* room = a_label.Rect() ? a_label.Rect()->Parent() : nullptr;
  const bool isUpright = room && room->Size().y > room->Size().x;  // in portrait orientation, all elements are smaller
  a_label.SetLocalScale(Vector3::One * (isUpright ? 1.25f : 1));
}
void InWorld_POIName::OnLateFrame() {
  PlaceAbove(Owner(), m_targetTransform);
}

// --- Contents ---

void InWorld_POIName::SetPOIName(const std::string& a_name) {
  if (m_POINameText) m_POINameText->SetText(a_name);
  m_nameSet = true;
}

void InWorld_POIName::SetStars(int32_t a_stars) {
  UIUtils::SetActive(m_StarContainer, a_stars != -1);
  if (a_stars < 0 || a_stars > 3) return;
  UIUtils::SetActive(m_LeftStarFull, a_stars >= 1);
  UIUtils::SetActive(m_MiddleStarFull, a_stars >= 2);
  UIUtils::SetActive(m_RightStarFull, a_stars >= 3);
}

void InWorld_POIName::SetNotif(int32_t a_poiID, int32_t a_regionID) {
  const POINode* scouted = POIInfoView::POINode();
  const bool isScouted = scouted && scouted->POIData() && scouted->POIData()->TemplateID() == a_poiID;
  const PlayerInstance* player = Current::Player();
  const RegionData* region = player && player->Map ? player->Map->GetRegion(a_regionID) : nullptr;
  const bool isKnown = a_poiID != -1 && a_regionID != -1 && region;
  UIUtils::SetActive(m_notificationIconGO, isKnown && !isScouted && region->GetNewPOIsAvailable(a_poiID));
}

void InWorld_POIName::SetDisplay(const std::string& a_name, int32_t a_stars, int32_t a_poiID, int32_t a_regionID,
                                 int32_t a_unlockLevel) {
  if (m_UnlockLevelText) m_UnlockLevelText->SetText(std::to_string(a_unlockLevel));
  SetPOIName(a_name);
  SetStars(a_stars);
  SetPOIID(a_poiID);
  SetNotif(a_poiID, a_regionID);
  UIUtils::SetActive(m_lockTextObject, false);
}

void InWorld_POIName::SetMeteorReward(int32_t a_level, int32_t a_tier, const std::string& a_name, int32_t a_poiID,
                                      int32_t a_stars, int32_t a_regionID) {
  if (m_MeteorImg) m_MeteorImg->SetCurrentIndex(a_tier);
  UIUtils::SetActive(m_MeteorImg, a_level > 0);
  if (a_level < 1) return;
  if (m_MeteorLvlText) m_MeteorLvlText->SetText(std::to_string(a_level));
  SetPOIName(a_name);
  SetStars(a_stars);
  SetPOIID(a_poiID);
  SetNotif(a_poiID, a_regionID);
}

void InWorld_POIName::SetOrderNormal() {
  if (m_StarContainerCanvas) m_StarContainerCanvas->SetOrder(1);
  if (m_MeteorCanvas) m_MeteorCanvas->SetOrder(2);
}
void InWorld_POIName::SetOrderOver() {
  if (m_StarContainerCanvas) m_StarContainerCanvas->SetOrder(12);
  if (m_MeteorCanvas) m_MeteorCanvas->SetOrder(13);
}
void InWorld_POIName::SetMapOffsetPosition(const Vector3& a_offset) {
  Owner().SetPosition(Owner().Position() + a_offset);
}

// --- Safe as a reward ---

void InWorld_POIName::SetSafe(Ref<SafeTemplate> a_safe) {
  m_safeTemplate = std::move(a_safe);
  const int32_t icon = m_safeTemplate ? m_safeTemplate->GetSmallIcon() : 0;
  SpriteDisplayData::UpdateImage(m_safeImg, icon);
  UIUtils::SetActive(m_safeImg, icon != 0);
  if (FadeGroup* group = Get<FadeGroup>()) {
    group->SetInteractive(m_safeImg && icon != 0);
    group->SetBlocksHits(m_safeImg && icon != 0);
  }
}

void InWorld_POIName::OnSafeImageClicked() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (!m_safeTemplate || !canvas) return;
  Ref<LootAmountsTemplate> amounts = SafeContents::AmountsOf(*m_safeTemplate);
  if (!amounts) amounts = New<LootAmountsTemplate>();
  DestroySafeDetails();
  m_safeDetails = canvas->LoadAndInstantiateTID<SafeDetailsPopupUI>(GameSettings::Screens().MapSafeDetailsTID());
  if (!m_safeDetails) return;
  m_safeDetails->Init(*m_safeTemplate, *amounts, nullptr, [self = Ref(this)] {
    if (self) self->CloseSafeDetails();
  });
}
void InWorld_POIName::CloseSafeDetails() {
  if (!m_safeDetails) return;
  if (const Ref<Animator> animator = m_safeDetails->Get<Animator>()) {
    UIUtils::SetBool(animator, "Show", false);
  } else {
    DestroySafeDetails();
  }
}
void InWorld_POIName::DestroySafeDetails() {
  if (m_safeDetails) Destroy(&m_safeDetails->Owner());
  m_safeDetails = nullptr;
}

// --- Lock ---

void InWorld_POIName::ShowLock(bool a_show) {
  m_showingLock = a_show;
  UIUtils::SetActive(m_lockImg, a_show);
  if (!a_show) return;
  SetPOIName("");
  UIUtils::SetActive(m_StarContainer, false);
  UIUtils::SetActive(m_notificationIconGO, false);
}
void InWorld_POIName::SetLockedPopupText(Ref<LocalizationText> a_text) {
  m_lockedPopupText = std::move(a_text);
  UIUtils::SetInteractive(m_lockButton, true);
}
void InWorld_POIName::SetLockedTimeText(TimeSpan a_timeSpan) {
  if (m_lockText) m_lockText->SetText(LocSettings::Current().GetTimeString(a_timeSpan));
  UIUtils::SetActive(m_lockTextObject, true);
}
void InWorld_POIName::OnClickedLock() {
  if (!m_showingLock || !m_lockedPopupText) return;
  HUDFloatyTxt::EmitFloatyText(m_lockedPopupText, {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

Routine InWorld_POIName::TriggerLevelUnlockAnimation() {
  const Ref<Animator> animator = Get<Animator>();
  const Ref<FadeGroup> group = Get<FadeGroup>();
  if (!animator) co_return;
  if (group) group->SetOpacity(0);
  co_await While([&] { return !animator->Ready() || !animator->Enabled(); });
  animator->Trigger("ShowLevel");
  if (group) {
    co_await EndOfFrame();
    group->SetOpacity(1);
  }
  co_await While([] { return !LoadingScreen::IsHidden(); });
  animator->Trigger("LevelUnlock");
}

// --- Rewards flying to the HUD ---

void InWorld_POIName::SetPOIID(int32_t a_poiID) {
  const bool hasWon = m_amountOfPoiGold > 0 || m_amountOfPoiBasicTokens > 0 || m_amountOfPoiRareTokens > 0 ||
                      m_amountOfPoiEpicTokens > 0 || m_amountOfPoiLegendaryTokens > 0;
  m_streamResources = a_poiID != -1 && a_poiID == m_idOfPoiWResourcesToGain && hasWon;
  if (m_streamResources && Running()) StreamWinnings();
}
void InWorld_POIName::ResetWinnings() {
  m_idOfPoiWResourcesToGain = m_amountOfPoiGold = -1;
  m_amountOfPoiBasicTokens = m_amountOfPoiRareTokens = m_amountOfPoiEpicTokens = m_amountOfPoiLegendaryTokens = 0;
}
[[maybe_unused]] static const bool s_subscribed = (Account::OnChanging.Add(&InWorld_POIName::ResetWinnings), true);

void InWorld_POIName::StreamWinnings() {
  if (!m_stream.Running()) m_stream = Start(StreamWinningsCR(&Owner(), false));
}

void InWorld_POIName::StreamFromMiddle() {
  if (const MainUICanvas* canvas = MainUICanvas::Instance()) {
    Runnable::Run(StreamWinningsCR(&canvas->Owner(), true), "StreamFromMiddle");
  }
}

Routine InWorld_POIName::StreamWinningsCR(Ref<SceneObject> a_from, bool a_isLeaving) {
  const BarHold held(RTYPE::GOLD);
  if (ResourceHUD* bars = ResourceHUD::HasInstance() ? ResourceHUD::Instance() : nullptr) {
    if (ResourceBarPanel* bar = bars->GetResourceBar(RTYPE::GOLD)) {
      const int32_t balance = Current::Player()->Data->Info->GetResourceBalance(RTYPE::GOLD);
      bar->Show(balance - std::max(0, m_amountOfPoiGold));
    }
  }
  if (a_isLeaving) {
    co_await Through(LoadingScreen::WaitUntilShownCR());
    co_await While([] { return !LoadingScreen::IsHidden(); });
  }
  co_await Seconds(1);
  if (!LoadingScreen::IsHidden()) co_await NextFrame();
  co_await Seconds(0.25f);

  const std::array<std::pair<RARITY, int32_t>, 4> tokens{
      {{RARITY::COMMON, std::exchange(m_amountOfPoiBasicTokens, 0)},
       {RARITY::RARE, std::exchange(m_amountOfPoiRareTokens, 0)},
       {RARITY::EPIC, std::exchange(m_amountOfPoiEpicTokens, 0)},
       {RARITY::LEGENDARY, std::exchange(m_amountOfPoiLegendaryTokens, 0)}}};
  const int32_t gold = std::exchange(m_amountOfPoiGold, -1);
  m_idOfPoiWResourcesToGain = -1;
  if (auto* label = a_from ? a_from->Get<InWorld_POIName>() : nullptr) label->m_streamResources = false;
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!bar || !a_from) co_return;
  const Vector3 from = a_from->Position();
  if (gold > 0) {
    bar->GenerateResourceShower(from, RTYPE::GOLD, gold,
                                Current::Player()->Data->Info->GetResourceBalance(RTYPE::GOLD));
  }
  for (const auto& [rarity, amount] : tokens) {
    if (amount > 0) bar->GenerateResourceShower(from, RTYPE::NONE, amount, -1, nullptr, nullptr, false, rarity);
  }
}

// --- InWorld_POILevelRequirement ---

InWorld_POILevelRequirement::InWorld_POILevelRequirement() = default;
InWorld_POILevelRequirement::~InWorld_POILevelRequirement() = default;

void InWorld_POILevelRequirement::SetLevel(int32_t a_level) {
  if (m_level) m_level->SetText(std::to_string(a_level));
}
void InWorld_POILevelRequirement::OnClick() {
  HUDFloatyTxt::EmitFloatyTextFromObject(New<LocalizationText>("HUD", "Identify_Icon_TownLevelNeeded"), &Owner(), {}, 4,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}
void InWorld_POILevelRequirement::OnLateFrame() {
  PlaceAbove(Owner(), m_targetTransform);
}

}  // namespace qorv
