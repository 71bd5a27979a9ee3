// A whole battle without screens, from the authored content: an army attacks a town that a designer has drawn, as a
// point of interest or as the home of another player. What is played is recorded, and can be replayed.
//
//   Battle::StartManagers("content");
//   const TownPicture hamlet = TownPicture::Load("content", "Hamlet");
//   Battle battle(hamlet, Battle::Place::Point, {1, 3, 4});
//   battle.Visit(4711);
//   battle.Start();
//   while (battle.Goes()) { if (battle.CanPay(1)) battle.Deploy(1, ...); battle.Tick(); }
//   battle.End();
//   battle.Replay();
//   while (battle.Goes()) battle.Tick();
#pragma once

#include <string>
#include <vector>

#include "battle/BattleHud.h"
#include "foundation/math/IntVector2.h"
#include "simulation/ports/TownViewPort.h"

namespace qorv {

class Json;
class TownPicture;

class Battle final : public BattleHud, private TownViewPort {
 public:
  enum class Place { Point, PlayerTown };

  // Loads the kinds of buildings, units and all else that has a data manager. Once in a process.
  static void StartManagers(const std::string& a_content);

  // The army by the template ids of its units, all of one level. The picture has to outlive the battle.
  Battle(const TownPicture& a_town, Place a_place, const std::vector<int32_t>& a_army, int32_t a_level = 1);
  Battle(const TownPicture& a_town, Place a_place, std::vector<Ref<CitizenData>> a_squad);
  ~Battle() override;

  // Another town of a player in place of the picture.
  void SetTown(const Json& a_town);
  // Goes to the town and scouts it; Start begins the fight.
  void Visit(int32_t a_seed);
  void Start();
  void End();     // whether or not it is decided
  void Replay();  // starts the fight that has ended once more, from its record
  // A fight that somebody else has recorded here. One in a player's town brings the town.
  void ReplayOther(Ref<BattleRecording> a_recording);
  void Drop();  // the game as it stands; only to be followed by the end of this object

  bool Goes() const;  // the fight is not decided yet
  bool CanPay(int32_t a_unit) const;
  bool IsOpen(IntVector2 a_tile) const;  // units may be placed there

 private:
  Battle(Ref<GameInstance> a_game, const TownPicture& a_town, Place a_place);
  Ref<TownData> MakeTown() const;
  void Leave();

  TownMode Mode() const override { return m_place == Place::Point ? TownMode::SupplyRun : TownMode::PvP; }
  bool PlacesPOIUnits() const override { return !m_isReplay; }  // those of a replay come from its record

  Ref<GameInstance> m_ownGame;
  const TownPicture& m_town;
  const Place m_place;
  std::string m_record;  // of the player's town
  bool m_isReplay = false;
  const TownViewPort::Installation m_townViewPort{*this};
};

}  // namespace qorv
