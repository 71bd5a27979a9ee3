#include "storage/PersistObjectWrap.h"

#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"

namespace qorv {

static LogSubSystem& SubSys = LogSubSystem::Create("PersistObjectWrap");

QORV_DESCRIBE(PersistObjectWrap) {
  QORV_FIELDS(ContextID, ObjectID, Version);
  type.Add("Object", &Self::m_object);
  QORV_FIELDS(UpdateTimeString, Dirty, LocalOnly);
}

PersistObjectWrap::PersistObjectWrap(Text a_contextID, Text a_objectID, int32_t a_version, Value a_object,
                                     std::string a_updateTime, bool a_localOnly)
    : ContextID(std::move(a_contextID)),
      ObjectID(std::move(a_objectID)),
      Version(a_version),
      UpdateTimeString(std::move(a_updateTime)),
      LocalOnly(a_localOnly) {
  SetWrappedObject(std::move(a_object));
}

void PersistObjectWrap::SetWrappedObject(Value a_object) {
  if (a_object.IsNone()) {
    log::Final(SubSys.Error() + "Assigning null object to PersistObjectWrap " + ObjectID.value_or(""));
  }
  m_object = std::move(a_object);
}

int64_t PersistObjectWrap::UpdateTime() const {
  int64_t time = 0;
  TryParse(UpdateTimeString, time);
  return time;
}

std::string PersistObjectWrap::ToString() const {
  return Fill(
      "PersistObjectWrap[ContextID: {0}, ObjectID: {1}, Version: {2}, UpdateTimeString: {3}, LocalOnly: {4}, "
      "Object: {5}]",
      ContextID.value_or(""), ObjectID.value_or(""), Version, UpdateTimeString, LocalOnly, m_object.ToText());
}

}  // namespace qorv
