#include "client/start/QorvSimClient.h"

#include "analytics/links/DeepLinkSettings.h"
#include "client/start/StageFlowMachine.h"
#include "console/CSRManager.h"
#include "engine/debug/Debug.h"
#include "engine/device/Device.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ClientConfig.h"
#include "net/ports/MessageBoxPort.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/economy/rules/EventData.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "storage/LocalData.h"
#include "ui/army/StatBlockData.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/ranks/PVPMessageSettings.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

QORV_DESCRIBE(QorvSimClient) {
  QORV_FIELDS(m_connectionRetryTime, m_uiSettings, m_gameDataContainer, m_rankSettings, m_crystalSettings,
              m_tokenSettings, m_resourceSettings, m_locSettings, m_deepLinkSettings, m_statSettings,
              m_pvpMessageSettings, m_accountsDialogTID, m_linkAccountDialogTID, m_corruptPlayerDataMsg,
              m_failedToLoadPlayerDataMsg, m_serverConnectErrorMsg, m_waitingForInternet, m_csTicketButtonText,
              m_felderwynOpsMsgTitle, m_MaxUsersPerChatChannel, m_ChatChannelCacheSize, m_LoginFacebookPromptRate,
              GameInitialized);
  QORV_METHODS(ToggleCSRCommandWindow);
}

LogSubSystem& QorvSimClient::SubSys = LogSubSystem::Create("QorvSimClient", LogLevel::All);

Ref<QorvSimClient> QorvSimClient::s_instance;

QorvSimClient::QorvSimClient() : m_lastFrame(Clock::Real()) {}
QorvSimClient::~QorvSimClient() = default;

GameInstance* QorvSimClient::Game() {
  return s_instance ? s_instance->m_game.Get() : nullptr;
}

std::string QorvSimClient::VersionString() {
  return ClientConfig::Get().GetVersionInformation(false);
}

void QorvSimClient::OnCreated() {
  if (s_instance) return;
  s_instance = this;
  SetPortInstalled(true);
  CSRManager::Instance();  // the instance destroys itself if the console is disabled
  StartGameInitialization();
}

void QorvSimClient::StartGameInitialization() {
  Reachability::OperationsMessage.Add(this, &QorvSimClient::OnNewOperationsMessage);
  Runnable::OnPause.Add(this, [this](bool a_paused) {
    m_lastFrame = Clock::Real();  // GameLogicProcessManager handles pauses
    if (!a_paused) return;
    if (m_game) m_game->Combat->ConcludeAtOnce();  // the program may be terminated while it is paused
    if (LocalDataContainer) LocalDataContainer->Save();
    if (!m_suspending) Start(SaveForPause());
  });
  FrameLoop::WaitWhileSaving([self = Ref(this)] { return self && self->IsSavingForQuit(); });
  m_game = New<GameInstance>();
  m_game->Combat = New<CombatManager>();
  m_game->Combat->Game = m_game.Get();
  m_game->Input = New<InputRecorder>();
  m_game->Input->Game = m_game.Get();
  m_game->Logic = New<GameLogicProcessManager>();
  m_game->Logic->Game = m_game.Get();
  m_game->Random = New<RandomManager>();
  GuildConfig = qorv::GuildConfig::Load();
  if (!Debug::isDebugBuild()) FrameLoop::SetTargetRate(GameLogicProcessManager::c_ticksPerSecond);
  if (!GameInitialized) Start(InitializeGameDataInternal());
}

void QorvSimClient::OnNewOperationsMessage(const std::string& a_operationsmessage) {
  if (a_operationsmessage.empty()) return;  // the previous message is no longer valid
  MessageBoxPort::Get().QorvOpsMessage(m_felderwynOpsMsgTitle, a_operationsmessage);
}

void QorvSimClient::CallWhenStartupComplete(CallAfterStartupDelegate a_callback) {
  if (!s_instance || !a_callback) return;
  if (s_instance->GameInitialized) {
    a_callback();
  } else {
    s_instance->m_afterStartupDelegates.push_back(std::move(a_callback));
  }
}

void QorvSimClient::OnFrame() {
  if (s_instance != this) return;
  ReloadAfterSuspension();
  ReloadIfStuck();
  if (m_game->Player) m_game->Logic->Update(Clock::Step());
}

void QorvSimClient::OnDestroyed() {
  if (s_instance.Peek() != this) return;
  s_hasInstance = false;
  SetPortInstalled(false);
}

void QorvSimClient::Quit() {
  log::Final(SubSys.Status() + "Quit");
  Device::Quit();
}

}  // namespace qorv
