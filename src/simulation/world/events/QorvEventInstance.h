// One occurrence of a live event: an active window, followed by a grace period in which rewards can still be collected.
// Its state depends only on the ends of the two and on the server's clock. If an end is missing, the instance counts as
// over.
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

enum class QorvEventState : int32_t { Inactive, Active, GracePeriod };  // also called QorvEventData::EventState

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

  QorvEventTemplate* Template() const;  // null if the content lacks the event
  const std::string& SourceWorldEvent() const { return m_sourceWorldEvent; }
  Ref<QorvEventInstanceIdentifier> Identifier() const;  // creates a new object

  // --- Time (an instance that has not started yet counts as active) ---
  QorvEventState GetEventState(const DateTime& a_now) const;
  bool IsExpired(const DateTime& a_now) const;  // the grace period is over, so new events are requested
  bool IsEventStillValid() const;               // until the end of the grace period
  bool IsEventStillValid(const QorvEventUpdateData& a_update) const;
  bool HasEventEnded() const;         // also true at the exact end time, when the state is still Active
  bool IsEventInGracePeriod() const;  // false at its exact start and end

  // --- Flags ---
  bool Boosted() const { return Has(StatusFlags::Boosted); }
  void BoostEvent() { Set(StatusFlags::Boosted); }
  bool IsCSROverrideActive() const { return Has(StatusFlags::CSROverride); }
  void EnableCSROverride() { Set(StatusFlags::CSROverride); }
  bool HasSeenEventCompleted() const { return m_seenCompletion; }
  void SeenEventCompleted();  // notifies the server the first time

  // --- For the screens ---
  // IsLeaderboardEvent and IsTieredSpenderEvent check the newest instance with the same template.
  bool IsLeaderboardEvent() const;
  bool IsTieredSpenderEvent() const;

  // Removes the crystal in exchange for progress. Returns false if the event is not active or accepts no crystals, or
  // if there is no such crystal.
  bool RecycleInventoryCrystal(int32_t a_crystalIndex, CrystalInventory* a_inventory);

  int32_t m_templateId = 0;
  std::optional<QorvTime> GMTActiveStartTime;
  std::optional<QorvTime> GMTActiveEndTime;
  std::optional<QorvTime> GMTGracePeriodEndTime;
  StatusFlags m_flags = StatusFlags::None;
  std::string m_sourceWorldEvent;  // empty if there is none
  bool m_seenCompletion = false;

 private:
  bool Has(StatusFlags a_flag) const { return (int32_t(m_flags) & int32_t(a_flag)) != 0; }
  void Set(StatusFlags a_flag) { m_flags = StatusFlags(int32_t(m_flags) | int32_t(a_flag)); }

  mutable Ref<QorvEventTemplate> m_template;
};
QORV_ENUM(QorvEventState)
QORV_ENUM(QorvEventInstance::StatusFlags)

}  // namespace qorv
