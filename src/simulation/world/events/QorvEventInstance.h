// One occurrence of a live event: an active window and a grace period in which rewards can still be collected. How it
// stands depends on the two ends alone, by the server's clock. One without both ends is over, and matches no key.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/types/TypeOf.h"

namespace qorv {

class CrystalInventory;
class QSJsonReader;
class QorvEventInstanceIdentifier;
class QorvEventTemplate;
class QorvEventUpdateData;

enum class QorvEventState : int32_t { Inactive, Active, GracePeriod };  // QorvEventData::EventState

class QorvEventInstance : public Object {
  QORV_TYPE(QorvEventInstance, Object)
 public:
  enum class StatusFlags : int32_t { None = 0, Boosted = 1, CSROverride = 1 << 24 };

  QorvEventInstance();
  explicit QorvEventInstance(QSJsonReader& a_reader);
  QorvEventInstance(QorvEventTemplate& a_template, const QorvTime& a_start, const QorvTime& a_end,
                    const QorvTime& a_graceEnd, std::string a_sourceWorldEvent);
  QorvEventInstance(QorvEventTemplate& a_template, const DateTime& a_start, const DateTime& a_end,
                    const DateTime& a_graceEnd, std::string a_sourceWorldEvent)
      : QorvEventInstance(a_template, QorvTime(a_start), QorvTime(a_end), QorvTime(a_graceEnd),
                          std::move(a_sourceWorldEvent)) {}
  ~QorvEventInstance() override;

  QorvEventTemplate* Template() const;  // none for an event that the content lacks
  const std::string& SourceWorldEvent() const { return m_sourceWorldEvent; }
  Ref<QorvEventInstanceIdentifier> Identifier() const;  // a new one

  // --- Time. An instance that has not begun counts as active. ---
  QorvEventState GetEventState(const DateTime& a_now) const;
  bool IsExpired(const DateTime& a_now) const;  // the server has to be asked for what comes next
  bool IsEventStillValid() const;               // up to the end of the grace period
  bool IsEventStillValid(const QorvEventUpdateData& a_update) const;
  bool HasEventEnded() const;         // also at the very end, when the state is still Active
  bool IsEventInGracePeriod() const;  // without its two ends

  // --- Marks ---
  bool Boosted() const { return Has(StatusFlags::Boosted); }
  void BoostEvent() { Set(StatusFlags::Boosted); }
  bool IsCSROverrideActive() const { return Has(StatusFlags::CSROverride); }
  void EnableCSROverride() { Set(StatusFlags::CSROverride); }
  bool HasSeenEventCompleted() const { return m_seenCompletion; }
  void SeenEventCompleted();  // is told to the server once

  // --- What the screens ask; by the template alone ---
  bool IsLeaderboardEvent() const;
  bool IsTieredSpenderEvent() const;

  // Gives the crystal up for progress. False when the event takes none, or there is none.
  bool RecycleInventoryCrystal(int32_t a_crystalIndex, CrystalInventory* a_inventory);

  int32_t m_templateId = 0;
  std::optional<QorvTime> GMTActiveStartTime;
  std::optional<QorvTime> GMTActiveEndTime;
  std::optional<QorvTime> GMTGracePeriodEndTime;
  StatusFlags m_flags = StatusFlags::None;
  std::string m_sourceWorldEvent;  // empty for none
  bool m_seenCompletion = false;

 private:
  bool Has(StatusFlags a_flag) const { return (int32_t(m_flags) & int32_t(a_flag)) != 0; }
  void Set(StatusFlags a_flag) { m_flags = StatusFlags(int32_t(m_flags) | int32_t(a_flag)); }

  mutable Ref<QorvEventTemplate> m_template;
};
QORV_ENUM(QorvEventState)
QORV_ENUM(QorvEventInstance::StatusFlags)

}  // namespace qorv
