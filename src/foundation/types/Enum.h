// Enumeration values to and from text, their members in the order of their values, and flag sets. The members and their
// texts come from the type registry (QORV_DESCRIBE_ENUM).
#pragma once

#include <cstdint>
#include <ranges>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

// The same for any enumeration, by its description.
struct EnumTable {
  // Exactly a member's name; otherwise exactly a member's description text. None: no member.
  static const EnumMember* Parse(const TypeInfo& a_type, std::string_view a_text);
  // Values compared as unsigned numbers of the enumeration's width, so negative ones come last.
  static std::vector<int64_t> Values(const TypeInfo& a_type);
  static int64_t Max(const TypeInfo& a_type);
  static std::string Describe(const TypeInfo& a_type, int64_t a_value);
  // As an unsigned number; throws std::overflow_error when it is negative.
  static uint64_t ToFlags(int64_t a_value);
};

template <class T>
struct Enum {
  // False leaves the value 0, which may well be a member's.
  static bool TryParse(std::string_view a_value, T& a_result) {
    const EnumMember* member = EnumTable::Parse(TypeOf<T>(), a_value);
    a_result = member ? static_cast<T>(member->value) : T{};
    return member != nullptr;
  }

  static std::vector<T> Values() {
    std::vector<T> values;
    if constexpr (std::is_enum_v<T>) {
      for (int64_t value : EnumTable::Values(TypeOf<T>())) values.push_back(static_cast<T>(value));
    }
    return values;
  }

  // The members whose bits are all in a_flags, found while they are walked; combined members too, never one of value 0.
  // The walk throws where it meets a negative member.
  template <class Flags>
  static auto GetFlags(Flags a_flags) {
    uint64_t flags;
    if constexpr (std::is_enum_v<Flags>) {
      flags = EnumTable::ToFlags(static_cast<int64_t>(a_flags));
    } else if constexpr (sizeof(Flags) < sizeof(uint64_t)) {
      flags = static_cast<uint32_t>(a_flags);
    } else {
      flags = static_cast<uint64_t>(a_flags);
    }
    return std::views::filter(Values(), [flags](T a_member) {
      const uint64_t bits = EnumTable::ToFlags(static_cast<int64_t>(a_member));
      return bits != 0 && (bits & ~flags) == 0;
    });
  }
};

struct Enum_Extension {
  template <class T>
  static bool TryParse(std::string_view a_value, T& a_result) {
    return Enum<T>::TryParse(a_value, a_result);
  }
  template <class T>
  static bool TryParse(T /*a_enum*/, std::string_view a_value, T& a_result) {
    return Enum<T>::TryParse(a_value, a_result);
  }
  template <class T>
  static auto GetFlags(T a_flags) {
    return Enum<T>::GetFlags(a_flags);
  }
  template <class T>
  static bool IsNameObsolete(std::string_view a_name) {
    if constexpr (std::is_enum_v<T>) {
      const EnumMember* member = TypeOf<T>().FindMember(a_name);
      return member && member->obsolete;
    }
    return false;
  }
  template <class T>
  static int32_t Max() {
    if constexpr (std::is_enum_v<T>) {
      return static_cast<int32_t>(EnumTable::Max(TypeOf<T>()));
    } else {
      throw std::invalid_argument("T must be an enumerated type");
    }
  }
  // The mark of that kind on the value's member, or none.
  template <class M, class T>
  static const M* GetAttribute(T a_enum) {
    const EnumMember* member = TypeOf<T>().FindMember(static_cast<int64_t>(a_enum));
    return member ? FindMarkIn<M>(member->marks) : nullptr;
  }
  // The member's description text, else its name, else the value in decimal.
  template <class T>
  static std::string GetDescription(T a_enum) {
    return EnumTable::Describe(TypeOf<T>(), static_cast<int64_t>(a_enum));
  }
};

// Marks for the content editor: a field edited as a set of flags, an enumeration of single bits.
class EnumFlagAttribute final : public Mark {
  QORV_TYPE(EnumFlagAttribute, Mark)
};
class BitEnumAttribute final : public Mark {
  QORV_TYPE(BitEnumAttribute, Mark)
};

}  // namespace qorv
