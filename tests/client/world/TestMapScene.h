// The game scene with the player's town and the shipped maps, but without a server. Requests wait until the test
// answers them.
//
//   TestMapScene scene;
//   scene.OpenWorld();
//   scene.OpenRegion();
//   scene.map.CurrentRegion()->...
#pragma once

#include "client/world/WorldMapClientManager.h"
#include "tests/client/town/TestTownScene.h"

namespace qorv {

class MapPOIData;
class MapPOITemplate;
class RegionData;
class WorldMapInstance;

class TestMapScene : public TestTownScene {
 public:
  TestMapScene();
  ~TestMapScene();

  WorldMapInstance& Points() const;  // the player's map
  RegionData& Meadows() const;
  MapPOIData& Point(int32_t a_id) const;
  static MapPOITemplate& Kind(int32_t a_id);

  // Answers the request that OpenWorldMap waits for. Returns false if there was no request.
  static bool AnswerPeriodicPoints(const Value& a_states = {});
  // Returns the number of actions of that type that are waiting to be sent.
  template <class T>
  static int Sent() {
    return CountSent(T::StaticType());
  }
  void OpenWorld();
  void OpenRegion();  // the first one
  // Simulates a meteor at the point.
  void LetMeteorFall(int32_t a_poiID);

  WorldMapClientManager& map;

 private:
  static int CountSent(const TypeInfo& a_kind);
  WorldMapClientManager& MakeMap();
};

}  // namespace qorv
