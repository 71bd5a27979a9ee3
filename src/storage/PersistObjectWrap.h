// A saved object with its context id, its object id and the time at which it was saved.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "foundation/types/Value.h"

namespace qorv {

class PersistObjectWrap : public Object {
  QORV_TYPE(PersistObjectWrap, Object)
 public:
  using Text = std::optional<std::string>;

  PersistObjectWrap() = default;
  PersistObjectWrap(Text a_contextID, Text a_objectID, int32_t a_version, Value a_object, std::string a_updateTime,
                    bool a_localOnly);

  const Value& WrappedObject() const { return m_object; }
  void SetWrappedObject(Value a_object);
  int64_t UpdateTime() const;  // milliseconds since 1970, or 0 if UpdateTimeString is not a number
  std::string ToString() const override;

  Text ContextID;
  Text ObjectID;
  int32_t Version = 0;
  std::string UpdateTimeString;
  bool Dirty = false;  // changed since the last upload
  bool LocalOnly = false;

 private:
  Value m_object;
};

}  // namespace qorv
