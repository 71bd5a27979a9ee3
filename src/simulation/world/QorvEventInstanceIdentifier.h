// Names one run of a live event: what belongs to it names it so.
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

  // One without an end matches none.
  bool Matches(const QorvEventInstanceIdentifier& a_other) const {
    return TemplateId == a_other.TemplateId && GMTActiveEndTime && GMTActiveEndTime == a_other.GMTActiveEndTime;
  }

  int32_t TemplateId = 0;
  std::optional<QorvTime> GMTActiveEndTime;
};

}  // namespace qorv
