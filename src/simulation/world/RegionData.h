// What the player has done in one region of the world map. Contains the data of the region's points of interest.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class DateTime;
class GameInstance;
class MapPOIData;
class QSJsonReader;
class RegionTemplate;

class RegionData : public Object {
  QORV_TYPE(RegionData, Object)
 public:
  enum class RegionFlags : int32_t { None = 0, Unlocked = 1, RegionUnlockViewed = 2 };

  RegionData();
  // Creates data for every point of interest in the region.
  RegionData(RegionTemplate& a_template, std::optional<DateTime> a_createTime);
  explicit RegionData(QSJsonReader& a_reader);
  ~RegionData() override;

  bool IsUnlocked() const { return Has(RegionFlags::Unlocked); }
  void SetIsUnlocked(bool a_value) { SetFlag(RegionFlags::Unlocked, a_value); }
  bool RegionUnlockViewed() const { return Has(RegionFlags::RegionUnlockViewed); }
  void SetRegionUnlockViewed(bool a_value);  // true notifies the server each time
  void SetLegacyTemplateID(int32_t a_value) { m_templateID = a_value; }
  void SetLegacyUnlocked(bool a_value) { SetIsUnlocked(a_value); }
  void SetLegacyPOIs(std::vector<Ref<MapPOIData>> a_value);

  RegionTemplate* Template() const;  // null if the content lacks the region
  int32_t UnlockLevel() const;
  bool POIReqComplete(const GameInstance& a_game) const;
  bool CheckWeeklyFactionReq(const GameInstance& a_game) const;
  bool CheckUnlocked(const GameInstance& a_game) const;
  // Whether the point should be marked as new. If a_poiID is -1, whether any point of the region should be.
  bool GetNewPOIsAvailable(int32_t a_poiID) const;

  bool HasAccessiblePeriodicPOI(int32_t a_controllerID, bool a_notComplete) const;
  const std::vector<int32_t>* GetActivePeriodicPOIsForController(int32_t a_controllerID) const;
  void AddToRegionActivePeriodicPOIs(int32_t a_poiID, int32_t a_controllerID);
  void RemoveFromRegionActivePeriodicPOIs(int32_t a_poiID, int32_t a_controllerID);
  void ClearPeriodicPOIs() { m_activePeriodicPOIs.clear(); }
  MapPOIData* LookupPOIByID(int32_t a_poiID) const;

  int32_t NumPOIs() const { return static_cast<int32_t>(m_pois.size()); }
  int32_t CompletedPOIAmount() const;
  int32_t UnlockedPOIAmount() const;
  int32_t AvailablePOIAmount() const;
  int32_t NumNonExhaustionMainlinePOIs() const;
  int32_t CompletedNonExhaustionMainlinePOIAmount() const;

  int32_t m_templateID = 0;
  RegionFlags m_flags = RegionFlags::None;
  std::vector<Ref<MapPOIData>> m_pois;

 private:
  struct ActivePOIs {
    int32_t controllerID;
    std::vector<int32_t> pois;
  };

  bool Has(RegionFlags a_flag) const { return (int32_t(m_flags) & int32_t(a_flag)) != 0; }
  void SetFlag(RegionFlags a_flag, bool a_value);
  template <class Test>
  int32_t Count(const Test& a_test) const;

  mutable Ref<RegionTemplate> m_template;
  std::vector<ActivePOIs> m_activePeriodicPOIs;
};
QORV_ENUM(RegionData::RegionFlags)

}  // namespace qorv
