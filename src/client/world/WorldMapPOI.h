// Base class for points on a map. Finds the layout of a point and creates the town that defends it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;
class LogSubSystem;
class MapPOITemplate;
class POIData;
class POITemplate;
class TownData;

class WorldMapPOI : public Component {
  QORV_TYPE(WorldMapPOI, Component)
 public:
  static LogSubSystem& SubSys;

  WorldMapPOI();
  ~WorldMapPOI() override;

  POITemplate* Template() const;  // null if there is no layout
  int32_t Level() const;          // -1 if there is no layout
  int32_t RegionID() const;       // -1 if there is no layout
  POIData* TemplatePOIData() const;

  void Initialize(int32_t a_regionID, bool a_initSupplyRun, const std::string& a_fileName, MapPOITemplate* a_poiData);
  void FindSupplyRun(int32_t a_regionID);
  void FindSupplyRun(const std::string& a_fileName, int32_t a_regionID, MapPOITemplate* a_poiData);
  void ResetTownData();
  virtual void OnClickedLocation(bool a_show, bool a_isPvE);

  static POITemplate* SearchForFileByName(const std::string& a_fileName, int32_t a_regionID);
  static POITemplate* SearchForFileByName(int32_t a_regionID);
  static POITemplate* LoadPOIWithRegionID(int32_t a_regionID);

  int64_t PlayerHighScore() const { return m_playerHighScore; }
  void SetPlayerBestTime(int64_t a_time) { m_playerBestTime = a_time; }

  Ref<SceneObject> m_popupLocation;  // parent of popups

 protected:
  Ref<POITemplate> m_poiTemplate;
  Ref<TownData> m_townData;
  int64_t m_playerHighScore = 0;
  int64_t m_playerBestTime = 0;
};

}  // namespace qorv
