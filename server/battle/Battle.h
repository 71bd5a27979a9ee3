// Runs a complete battle without screens, with the authored content: an army attacks a town from a .town file, either
// as a point of interest or as another player's home. Each battle is recorded and can be replayed.
//
//   Battle::StartManagers("content");
//   const TownDefinition hamlet = TownDefinition::Load("content", "Hamlet");
//   Battle battle(hamlet, Battle::Place::Point, {1, 3, 4});
//   battle.Visit(4711);
//   battle.Start();
//   while (battle.IsRunning()) { if (battle.CanPay(1)) battle.Deploy(1, ...); battle.Tick(); }
//   battle.End();
//   battle.Replay();
//   while (battle.IsRunning()) battle.Tick();
#pragma once

#include <string>
#include <vector>

#include "foundation/math/IntVector2.h"
#include "server/battle/BattleHud.h"
#include "simulation/ports/TownViewPort.h"

namespace qorv {

class Json;
class TownDefinition;
class UnitTemplate;

class Battle final : public BattleHud, private TownViewPort {
 public:
  enum class Place { Point, PlayerTown };

  // Creates all data managers, which load the templates of buildings, units and so on. Must be called once per process.
  static void StartManagers(const std::string& a_content);

  // `a_army` contains the template ids of the units, which all have the same level. `a_town` must outlive the battle.
  Battle(const TownDefinition& a_town, Place a_place, const std::vector<int32_t>& a_army, int32_t a_level = 1);
  Battle(const TownDefinition& a_town, Place a_place, std::vector<Ref<CitizenData>> a_squad);
  ~Battle() override;

  // Uses the given record of a player's town instead of the one of the TownDefinition.
  void SetTown(const Json& a_town);
  // Shows the town for scouting. Start begins the fight.
  void Visit(int32_t a_seed);
  void Start();
  void End();     // also ends an undecided fight
  void Replay();  // replays the fight that has ended last
  // Replays a recording of another Battle. A recording from a player's town contains the town.
  void ReplayRecording(Ref<BattleRecording> a_recording);
  void DestroyGame();  // destroys the game in its current state; afterwards this object may only be destroyed

  bool IsRunning() const;  // returns true until the fight is decided
  bool CanPay(int32_t a_unit) const;
  bool IsOpen(IntVector2 a_tile) const;  // returns true if all units can be deployed on this tile
  // Returns true if the client lets the player deploy this kind of unit at the given position.
  bool CanDeploy(const UnitTemplate& a_unit, FixedVector3 a_position) const;

 private:
  Battle(Ref<GameInstance> a_game, const TownDefinition& a_town, Place a_place);
  Ref<TownData> MakeTown() const;
  void Leave();

  TownMode Mode() const override { return m_place == Place::Point ? TownMode::SupplyRun : TownMode::PvP; }
  bool PlacesPOIUnits() const override { return !m_isReplay; }  // in a replay, they come from the record

  Ref<GameInstance> m_ownGame;
  const TownDefinition& m_town;
  const Place m_place;
  std::string m_record;  // JSON of the town, if it belongs to a player
  bool m_isReplay = false;
  const TownViewPort::Installation m_townViewPort{*this};
};

}  // namespace qorv
