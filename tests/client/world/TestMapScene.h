// The game scene with the player's town and the maps of the content, without a server: what is sent to it waits, and
// the test answers.
//
//   TestMapScene scene;
//   scene.OpenWorld();
//   scene.OpenRegion();
//   scene.map.CurrentRegion()->...
#pragma once

#include "client/town/TestTownScene.h"
#include "client/world/WorldMapClientManager.h"

namespace qorv {

class MapPOIData;
class MapPOITemplate;
class RegionData;
class WorldMapInstance;

class TestMapScene : public TestTownScene {
 public:
  TestMapScene();
  ~TestMapScene();

  WorldMapInstance& Points() const;  // of the player
  RegionData& Meadows() const;
  MapPOIData& Point(int32_t a_id) const;
  static MapPOITemplate& Kind(int32_t a_id);

  // The reply for which an opening world waits; false when nobody asked.
  static bool AnswerPeriodicPoints(const Value& a_states = {});
  // How many actions of that kind wait to be sent.
  template <class T>
  static int Sent() {
    return CountSent(T::StaticType());
  }
  void OpenWorld();
  void OpenRegion();  // the first one
  // A meteor has come down at that point.
  void LetMeteorFall(int32_t a_poiID);

  WorldMapClientManager& map;

 private:
  static int CountSent(const TypeInfo& a_kind);
  WorldMapClientManager& MakeMap();
};

}  // namespace qorv
