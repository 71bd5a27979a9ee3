// What the player has done at one point of interest, and whether the player can attack it.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/json/QorvTime.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrateReward;
class MapPOITemplate;
class POITemplate;
class QSJsonReader;

class MapPOIData : public Object {
  QORV_TYPE(MapPOIData, Object)
 public:
  enum class POIFlags : int32_t {
    None = 0,
    Unlocked = 1,
    WorldPeriodicPOIViewed = 2,
    RegionPeriodicPOIViewed = 4,
    StartCinematicViewed = 8,
    EndCinematicViewed = 16,
  };

  MapPOIData();
  // If a_createTime is given, a point with an unlock delay opens that much later.
  MapPOIData(MapPOITemplate& a_template, std::optional<DateTime> a_createTime);
  explicit MapPOIData(QSJsonReader& a_reader);
  ~MapPOIData() override;

  int32_t TemplateID() const { return m_templateID; }
  MapPOITemplate* Template() const;  // null if the content lacks the point

  bool IsUnlocked() const { return Has(POIFlags::Unlocked); }
  void SetIsUnlocked(bool a_value) { SetFlag(POIFlags::Unlocked, a_value); }
  // The setters of these flags notify the server when a flag changes to true.
  bool WorldPeriodicPOIViewed() const { return Has(POIFlags::WorldPeriodicPOIViewed); }
  void SetWorldPeriodicPOIViewed(bool a_value);
  bool RegionPeriodicPOIViewed() const { return Has(POIFlags::RegionPeriodicPOIViewed); }
  void SetRegionPeriodicPOIViewed(bool a_value);
  bool StartCinematicViewed() const { return Has(POIFlags::StartCinematicViewed); }
  void SetStartCinematicViewed(bool a_value);
  bool EndCinematicViewed() const { return Has(POIFlags::EndCinematicViewed); }
  void SetEndCinematicViewed(bool a_value);

  int32_t HighestRewardCollected() const { return m_highestRewardCollected; }
  void SetHighestRewardCollected(int32_t a_stars) { m_highestRewardCollected = a_stars; }
  int32_t BestTimeRemaining() const { return m_bestTimeRemaining; }
  void UpdateBestTimeRemaining(int32_t a_newTime);  // keeps the larger value
  const std::optional<QorvTime>& UnlockTime() const { return m_unlockTime; }
  void ClearUnlockTime() { m_unlockTime.reset(); }
  void CSRSetNewCreateTime(std::optional<DateTime> a_createTime);

  void UnlockMapPOI();
  void MakeNotAvailable();
  void POICompleted() { OnStateChanged.Raise(); }
  void ResetPeriodicPOIState();

  bool IsCompleted() const;
  bool RewardsExhausted() const;
  int32_t POIUnitLevel() const;  // the point must have a layout
  int32_t RequiredTownLevelForUnlock() const;
  const std::vector<int32_t>* RequiredPOIsForUnlock() const;
  bool MeetsUnlockRequirements() const;
  bool IsOpen() const;  // meets the requirements or belongs to the main line
  bool MeetsPOINodeSelectRequirements() const;
  // Cinematics of ordinary points are shown every time, those of farmable and periodic points only once.
  bool ShouldShowCinematic(bool a_isOutro) const;

  std::vector<Ref<CrateReward>> GetRewardList() const;  // contains null for an empty slot
  Enums::RARITY GetHighestRewardRarity() const;
  bool CanGiveCrystal() const;

  bool IsAvailable = false;
  Event<> OnStateChanged;

 private:
  bool Has(POIFlags a_flag) const { return (int32_t(m_flags) & int32_t(a_flag)) != 0; }
  void SetFlag(POIFlags a_flag, bool a_value);
  POITemplate* Info() const;

  int32_t m_templateID = 0;
  POIFlags m_flags = POIFlags::None;
  int32_t m_highestRewardCollected = -1;
  int32_t m_bestTimeRemaining = -1;
  std::optional<QorvTime> m_unlockTime;
  mutable Ref<MapPOITemplate> m_template;
};
QORV_ENUM(MapPOIData::POIFlags)

}  // namespace qorv
