// What the player did at one point of interest, and whether it is open to them.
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
  // With a create time, a point with a delay opens that much later.
  MapPOIData(MapPOITemplate& a_template, std::optional<DateTime> a_createTime);
  explicit MapPOIData(QSJsonReader& a_reader);
  ~MapPOIData() override;

  int32_t TemplateID() const { return m_templateID; }
  MapPOITemplate* Template() const;  // none for a point that the content lacks

  bool IsUnlocked() const { return Has(POIFlags::Unlocked); }
  void SetIsUnlocked(bool a_value) { SetFlag(POIFlags::Unlocked, a_value); }
  // A mark that is newly set is told to the server.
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
  void UpdateBestTimeRemaining(int32_t a_newTime);  // the larger one stays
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
  bool IsOpen() const;  // or is part of the main line
  bool MeetsPOINodeSelectRequirements() const;
  // A seen cinematic of an ordinary point is shown again, that of a farmable or periodic one is not.
  bool ShouldShowCinematic(bool a_isOutro) const;

  std::vector<Ref<CrateReward>> GetRewardList() const;  // none for an empty place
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
