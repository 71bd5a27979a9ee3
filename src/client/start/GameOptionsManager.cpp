#include "client/start/GameOptionsManager.h"

#include "analytics/notices/QorvPushNotificationManager.h"
#include "client/sound/AudioManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/device/Device.h"
#include "foundation/types/Describe.h"
#include "localisation/QVLocale.h"
#include "net/ClientConfig.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/TownActions.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE(GameOptionsManager) {}

const std::vector<std::string> GameOptionsManager::QorvSupportedLocales{"en_US", "es_ES", "zh_CN", "de_DE",
                                                                        "fr_FR", "ja_JP", "it_IT"};

static PlayerInfoData* Info() {
  const QorvSimClient* client = QorvSimClient::Instance();
  return client && client->PlayerDataContainer ? client->PlayerDataContainer->Info.Get() : nullptr;
}

std::string GameOptionsManager::TownName() const {
  const GameInstance* game = Current::Game();
  return game && game->PlayerTown ? game->PlayerTown->DisplayName() : "";
}
bool GameOptionsManager::HasNameChangeLeft() const {
  return Info() && !Info()->HasRenamedTown;
}

// --- Sound ---

bool GameOptionsManager::MusicMuted() const {
  return !AudioManager::Instance() || AudioManager::Instance()->MuteMusic();
}
void GameOptionsManager::SetMusicMuted(bool a_mute) {
  if (AudioManager* sound = AudioManager::Instance()) sound->SetMuteMusic(a_mute);
}
float GameOptionsManager::MusicVolume() const {
  return AudioManager::Instance() ? AudioManager::Instance()->MusicVolume() : 0;
}
void GameOptionsManager::SetMusicVolume(float a_volume) {
  if (AudioManager* sound = AudioManager::Instance()) sound->SetMusicVolume(a_volume);
}
bool GameOptionsManager::MuteSound() const {
  return !AudioManager::Instance() || AudioManager::Instance()->MuteSound();
}
void GameOptionsManager::SetMuteSound(bool a_mute) {
  if (AudioManager* sound = AudioManager::Instance()) sound->SetMuteSound(a_mute);
}
float GameOptionsManager::SoundVolume() const {
  return AudioManager::Instance() ? AudioManager::Instance()->SoundVolume() : 0;
}
void GameOptionsManager::SetSoundVolume(float a_volume) {
  if (AudioManager* sound = AudioManager::Instance()) sound->SetSoundVolume(a_volume);
}

// --- Player settings stored on the server ---

bool GameOptionsManager::ShowRecommendedUnits() const {
  return Info() && Info()->ShowUnitRecommendations;
}
void GameOptionsManager::SetShowRecommendedUnits(bool a_show) {
  PlayerInfoData* info = Info();
  if (!info || info->ShowUnitRecommendations == a_show) return;
  info->ShowUnitRecommendations = a_show;
  const auto action = New<SetShowUnitRecommendations>();
  action->ShowUnitRecommendations = a_show;
  ServerActionManager::SendAction(action);
}

bool GameOptionsManager::PNEnabled() const {
  return Info() && Info()->PNEnabled;
}

static void RegisterAnew() {
  const PlayerInfoData* info = Info();
  if (!info) return;
  const auto action = New<MarkPNEnabledAction>();
  action->Enabled = info->PNEnabled;
  ServerActionManager::SendAction(action);
  if (QorvPushNotificationManager* notices = QorvPushNotificationManager::Instance()) {
    notices->Unregister();
    if (info->PNEnabled) notices->Register(false);
  }
  ServerActionManager::PushActionsToVTSImmediately();
}

void GameOptionsManager::SetPNEnabled(bool a_enabled) {
  PlayerInfoData* info = Info();
  if (!info || info->PNEnabled == a_enabled) return;
  info->PNEnabled = a_enabled;
  UIManager* screens = UIManager::Instance();
  UIPrefab* popup = a_enabled && screens ? screens->OpenUI(GameSettings::Screens().EnablePNPopupTID()) : nullptr;
  if (popup) {
    popup->OnKill.Add(nullptr, &RegisterAnew);
  } else {
    RegisterAnew();
  }
}

// --- Language ---

std::string GameOptionsManager::CurrentLocaleName() const {
  return QVLocale::Get().Name();
}
LocIsoCode GameOptionsManager::CurrentLocIsoCode() const {
  return QVLocale::Get().LocIsoCode().value_or(LocIsoCode::English);
}
bool GameOptionsManager::TryChangeLocale(const LocIsoCode& a_code) {
  return QVLocale::Get().SetLocale(a_code);
}
std::vector<LocIsoCode> GameOptionsManager::GetSupportedLocales() const {
  return LocIsoCode::FromQVIsoCodeList(QorvSupportedLocales);
}
const Culture* GameOptionsManager::GetInfoFromLocIsoCode(const LocIsoCode& a_code) {
  return Culture::Find(a_code.CultureCode());
}

void GameOptionsManager::OpenContactUsUrl() const {
  const std::string address = ClientConfig::Get().Get("ContactURL");
  if (!address.empty()) Device::OpenLink(address);
}

}  // namespace qorv
