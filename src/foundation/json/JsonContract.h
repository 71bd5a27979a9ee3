// What the JSON records have to know of a class or structure, worked out once: its members in their order, the names
// that are read, the hooks. For those who read and write whole records.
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
    const JsonConverter* converter = nullptr;  // of the field itself
  };

  const JsonConverter* converter = nullptr;  // of the type
  bool isObjectForm = false;                 // also where the class is a list
  bool mayBeUnknown = false;
  std::vector<Entry> written;
  std::unordered_map<std::string_view, Entry> read;
  std::vector<const MethodInfo*> beforeWrite;
  std::vector<const MethodInfo*> afterRead;

  static const JsonContract& Of(const TypeInfo& a_type);
};

}  // namespace qorv
