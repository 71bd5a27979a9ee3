// The JSON description of a class or structure, as JsonRecords uses it: its members in order, the names under which
// they are read, and its hooks. Computed once per type and cached.
#pragma once

#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

class JsonConverter;

struct JsonContract {
  struct Entry {
    const FieldInfo* field = nullptr;
    const JsonConverter* converter = nullptr;  // of the field itself; may be null
  };

  const JsonConverter* converter = nullptr;  // of the type; may be null
  bool isObjectForm = false;                 // write an object with fields, even if the class is a list
  bool mayBeUnknown = false;
  std::vector<Entry> written;
  std::unordered_map<std::string_view, Entry> read;
  std::vector<const MethodInfo*> beforeWrite;
  std::vector<const MethodInfo*> afterRead;

  static const JsonContract& Of(const TypeInfo& a_type);
};

}  // namespace qorv
