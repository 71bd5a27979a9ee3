// Identifies an instance of a live event by its template and the end of its active window. Everything that belongs to
// the instance refers to it this way. Screens and pending replies keep an identifier and look up the instance again,
// because the server replaces the player's event data.
#pragma once

#include <optional>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"

namespace qorv {

class QSJsonReader;

class QorvEventInstanceIdentifier : public Object {
  QORV_TYPE(QorvEventInstanceIdentifier, Object)
 public:
  QorvEventInstanceIdentifier() = default;
  QorvEventInstanceIdentifier(int32_t a_templateId, std::optional<QorvTime> a_activeEndTime)
      : TemplateId(a_templateId), GMTActiveEndTime(a_activeEndTime) {}
  explicit QorvEventInstanceIdentifier(QSJsonReader& a_reader);

  // An identifier without an end time matches nothing.
  bool Matches(const QorvEventInstanceIdentifier& a_other) const {
    return Matches(a_other.TemplateId, a_other.GMTActiveEndTime);
  }
  bool Matches(int32_t a_templateId, const std::optional<QorvTime>& a_activeEndTime) const {
    return TemplateId == a_templateId && GMTActiveEndTime && GMTActiveEndTime == a_activeEndTime;
  }

  int32_t TemplateId = 0;
  std::optional<QorvTime> GMTActiveEndTime;
};

// An instance that the server has created.
class CreatedEventInstanceData : public QorvEventInstanceIdentifier {
  QORV_TYPE(CreatedEventInstanceData, QorvEventInstanceIdentifier)
 public:
  std::optional<QorvTime> GMTGracePeriodEndTime;
};

}  // namespace qorv
