#include "serialization/json/JsonTypeAbstractorClient.h"

#include "foundation/logging/Log.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Types.h"

namespace qorv {
namespace {

constexpr std::string_view c_serverSpace = "ClientMeta.";
constexpr size_t c_longestName = 1024;  // names can be nested, and a very long one would overflow the stack

// Returns the position of the "]" that closes the "[" at a_open, or npos.
size_t FindClosing(std::string_view a_text, size_t a_open) {
  int depth = 0;
  for (size_t i = a_open; i < a_text.size(); ++i) {
    if (a_text[i] == '[') ++depth;
    if (a_text[i] == ']' && --depth == 0) return i;
  }
  return std::string_view::npos;
}

}  // namespace

LogSubSystem& JsonTypeAbstractorClient::SubSys = LogSubSystem::Create("JsonTypeAbstractor", LogLevel::All);

const TypeInfo* JsonTypeAbstractorClient::BindToType(std::string_view, std::string_view a_typeName) {
  if (const TypeInfo* type = Types::FindByFullName(a_typeName)) return type;
  std::string name = DecodeTypeName(a_typeName);
  if (const TypeInfo* type = Types::FindByFullName(name)) return type;
  return name.starts_with(c_serverSpace) ? Types::FindByFullName(name.substr(c_serverSpace.size())) : nullptr;
}

std::string JsonTypeAbstractorClient::DecodeTypeName(std::string_view a_originalTypeName) {
  if (a_originalTypeName.size() > c_longestName) return std::string(a_originalTypeName);
  const size_t open = a_originalTypeName.find("[[");
  const size_t close = a_originalTypeName.rfind(']');
  if (open == std::string_view::npos || close < open + 2) return std::string(a_originalTypeName);

  const std::string_view base = a_originalTypeName.substr(0, open);
  const auto types = DecodeGenericTypeList(a_originalTypeName.substr(open + 1, close - open - 1));
  int32_t count;
  if (!TryParse(base.substr(base.rfind('`') + 1), count) || !types || static_cast<int32_t>(types->size()) != count) {
    return std::string(a_originalTypeName);
  }
  std::string name(base);
  const char* before = "[[";
  for (const TypeInfo* type : *types) {
    name += before + type->FullName() + ", " + type->Module() + "]";
    before = ",[";
  }
  return name + "]";
}

std::optional<std::vector<const TypeInfo*>> JsonTypeAbstractorClient::DecodeGenericTypeList(
    std::string_view a_genericArgs) {
  std::vector<const TypeInfo*> types;
  for (size_t at = 0; at < a_genericArgs.size();) {
    const size_t close = FindClosing(a_genericArgs, at);
    if (close == std::string_view::npos) return std::nullopt;
    const std::string_view item = a_genericArgs.substr(at + 1, close - at - 1);
    const size_t lastBracket = item.rfind(']');
    const size_t comma = item.find(',', lastBracket == std::string_view::npos ? 0 : lastBracket);
    if (comma == std::string_view::npos) return std::nullopt;
    const TypeInfo* type = BindToType(Trim(item.substr(comma + 1)), Trim(item.substr(0, comma)));
    if (!type) return std::nullopt;
    types.push_back(type);
    at = std::min(a_genericArgs.find('[', close), a_genericArgs.size());
  }
  return types;
}

}  // namespace qorv
