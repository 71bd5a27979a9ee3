#include "ui/flow/GameScreens.h"

#include "client/sound/AudioManager.h"
#include "client/start/LoadTimer.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "services/chat/QorvChat.h"
#include "store/offers/DMOfferManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

GameScreens& GameScreens::Instance() {
  static GameScreens& screens = *new GameScreens();
  return screens;
}

void GameScreens::ShowTownName(const std::string& a_name) {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->DisplayTownName(a_name);
}
void GameScreens::ShowUnitCount(int32_t a_count) {
  FightScreens* fight = Screens::Fight();
  if (fight && fight->DisplayUnitCounts()) fight->UpdateUnitCount(a_count);
}
void GameScreens::ShowArmyNotification() {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowArsenalNotification();
}
void GameScreens::ShowDefenseNotification() {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowDefenseNotification();
}
void GameScreens::ShowBalances() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->UpdateSAFEIndicators(false, true);
  if (QorvShopUI* shop = QorvShopUI::Instance()) shop->UpdateItemAffordability();
}
void GameScreens::CancelBuildingMove() {
  if (BuildingPanels* panels = Screens::Buildings()) panels->CancelBuildingMove();
}

void GameScreens::UpdateDirectMessages() {
  QorvChat::UpdateDirectMessages();
}
void GameScreens::SendPVPMessage(int32_t a_messageID, const std::string& a_playerID, const std::string& a_battleID) {
  QorvChat::SendPVPMessage(a_messageID, a_playerID, a_battleID);
}
void GameScreens::SendPVPMessage(const std::string& a_message, const std::string& a_playerID,
                                 const std::string& a_battleID) {
  QorvChat::SendPVPMessage(a_message, a_playerID, a_battleID);
}

void GameScreens::PlayMusic(const std::string& a_playlist) {
  if (AudioManager::HasInstance()) AudioManager::Instance()->StartMusic(a_playlist, "PlaylistController_Combat", true);
}

int32_t GameScreens::ResourceIcon(Enums::RTYPE a_type) const {
  return GameSettings::Resources().GetResourceIcon(a_type, true);
}
std::string GameScreens::TimeText(TimeSpan a_time) const {
  return LocSettings::Current().GetTimeString(a_time);
}

void GameScreens::OpenSafePreview(int32_t a_prefabType) {
  SafeOpenUI::OpenSafePreview(static_cast<SafePrefabType>(a_prefabType));
}
void GameScreens::CloseSafeOpen() {
  SafeOpenUI::CloseSafeOpen();
}

void GameScreens::HideTownNameForCombat() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->HideForCombat(true);
}
void GameScreens::ShowLoadingScreen(bool a_show) {
  a_show ? LoadingScreen::Show() : LoadingScreen::Hide();
}
bool GameScreens::IsLoadingScreenShown() const {
  return LoadingScreen::IsShown();
}

static LoadEvent LoadEventOf(const std::string& a_name) {
  const EnumMember* found = TypeOf<LoadEvent>().FindMember(a_name);
  return found ? static_cast<LoadEvent>(found->value) : LoadEvent::None;
}
void GameScreens::StartLoadTimer(const std::string& a_name) {
  LoadTimer::BeginTimingLoadEvent(LoadEventOf(a_name));
}
void GameScreens::EndLoadTimer(const std::string& a_name) {
  LoadTimer::EndTimingLoadingEvent(LoadEventOf(a_name));
}

bool GameScreens::IsFullScreenOpen() const {
  return FullScreenUI::FullScreenUIShowing();
}
bool GameScreens::FinalInitialTutorialComplete() const {
  return TutorialManager::IsTrained();
}

bool GameScreens::HasSeenOffer(const std::string& a_sku) const {
  const DMOfferManager* offers = DMOfferManager::Instance();
  return offers && offers->ContainsOffer(a_sku) && !offers->ContainsUnseenOffer(a_sku);
}

}  // namespace qorv
