#include "server/battle/BattleHud.h"

#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

Ref<GameInstance> BattleHud::NewGame() {
  auto game = New<GameInstance>();
  game->Random = New<RandomManager>();
  game->Logic = New<GameLogicProcessManager>();
  game->Combat = New<CombatManager>();
  game->Input = New<InputRecorder>();
  game->Logic->Game = game->Combat->Game = game->Input->Game = game.Get();
  return game;
}

BattleHud::BattleHud(GameInstance& a_game) : m_game(a_game) {}
BattleHud::~BattleHud() = default;

CombatManager& BattleHud::Combat() const {
  return *m_game.Combat;
}
TownInstance& BattleHud::Town() const {
  return *m_game.CurrentTown;
}

void BattleHud::Start() {
  Combat().SetLocation(location);
  Combat().SetLocation(location);  // again, as the combat HUD's attack button does
  Combat().DeclareAttack();
  Combat().InitiateCombat();
}

void BattleHud::Deploy(int32_t a_unit, FixedVector3 a_position) {
  m_game.Input->Record(New<DeployCitizenRecord>(&m_game, a_position, a_unit));
  if (const Ref<UnitTemplate> kind = UnitManager::Get().FindUnit(a_unit)) {
    Combat().DeductGoo(kind->DeploymentCost);
  }
}

void BattleHud::Tick() {
  m_game.Logic->UpdateFixed();
}

Ref<BattleRecording> BattleHud::Received(std::string a_town) const {
  const std::string text = SerializerBridge::ToJson(Ref<BattleRecording>(m_game.Input->Recording()));
  Ref<BattleRecording> recording = SerializerBridge::FromJson(text).GetObject<BattleRecording>();
  recording->m_initialTownStateJSON = std::move(a_town);
  return recording;
}

void BattleHud::Replay(Ref<BattleRecording> a_recording, Ref<TownData> a_town) {
  Combat().FinalCombatCleanup();
  m_game.Input->SetRecording(std::move(a_recording));
  m_game.Input->PreparePlayback(nullptr, std::move(a_town));
  Combat().SetLocation(location);
  constexpr int32_t c_ticksOfScouting = 40;
  Ticks(c_ticksOfScouting);
  Start();
}

}  // namespace qorv
