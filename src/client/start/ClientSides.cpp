// Installs the client's implementations of the simulation's ports while QorvSimClient exists.
#include <optional>

#include "analytics/events/GameReports.h"
#include "cinematics/stage/Cinematics.h"
#include "client/combat/TowerClientData.h"
#include "client/combat/UnitViews.h"
#include "client/effects/EffectViews.h"
#include "client/start/PlayerSetUp.h"
#include "client/start/QorvMatchmaker.h"
#include "client/start/QorvSimClient.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/ClientPort.h"
#include "storage/LocalData.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

// Gives the simulation access to the client.
class QorvSimClient::Port final : public ClientPort {
 public:
  GameInstance* Game() const override { return QorvSimClient::Game(); }
  GameDataContainer* GameData() const override { return s_instance ? s_instance->m_gameDataContainer.Get() : nullptr; }
  LocalData* LocalDataContainer() const override { return s_instance ? s_instance->LocalDataContainer.Get() : nullptr; }
  bool ReconnectingPlayer() const override { return s_instance && s_instance->ReconnectingPlayer; }
  void SetReconnectingPlayer() override {
    if (s_instance) s_instance->ReconnectingPlayer = true;
  }
  void ReloadPlayerData() override {
    if (s_instance) s_instance->ReloadPlayerData(false, true, true);
  }
  void ReloadPlayerData(bool a_forceNew, bool a_forceTransition) override {
    if (s_instance) s_instance->ReloadPlayerData(a_forceNew, a_forceTransition, false);
  }
  void ReloadWhenIdle() override {
    if (s_instance) s_instance->ReloadWhenIdle();
  }
  bool IsShowingRewards() const override { return SafeOpenUI::IsOpen() || OpenMeteorUI::IsOpen(); }
  void CallWhenStartupComplete(std::function<void()> a_callback) override {
    QorvSimClient::CallWhenStartupComplete(std::move(a_callback));
  }
  const qorv::LocSettings* Texts() const override { return s_instance ? s_instance->m_locSettings.Get() : nullptr; }
  bool GameInitialized() const override { return s_instance && s_instance->GameInitialized; }
  bool CSREnabled() const override { return s_csrEnabled; }
  void StartPvPWithSpecificTarget(PvPTarget& a_target) override {
    QorvMatchmaker::StartPvPWithSpecificTarget(Ref<PvPTarget>(&a_target));
  }

 private:
  UnitViews m_units;
  TowerViews m_towers;
  EffectViews m_effects;
  PlayerSetUp m_playerSetUp;
  GameReports m_reports;
  Cinematics m_cinematics;
  const ClientPort::Installation m_client{*this};
  const UnitViewPort::Installation m_unitViews{m_units};
  const TowerViewPort::Installation m_towerViews{m_towers};
  const EffectViewPort::Installation m_effectViews{m_effects};
  const PlayerSetUpPort::Installation m_setUp{m_playerSetUp};
  const AnalyticsPort::Installation m_analytics{m_reports};
  const CinematicPort::Installation m_films{m_cinematics};
};

void QorvSimClient::SetPortInstalled(bool a_installed) {
  static std::optional<Port> s_port;
  a_installed ? void(s_port.emplace()) : s_port.reset();
}

}  // namespace qorv
