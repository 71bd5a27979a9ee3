// Converts enumeration values to and from text, lists the members by value, and splits sets of flags. Members and their
// texts come from QORV_DESCRIBE_ENUM.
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

// The functions of Enum for any enumeration, given its description.
struct EnumTable {
  // Returns the member with that exact name, else the one with that exact description text, else null.
  static const EnumMember* Parse(const TypeInfo& a_type, std::string_view a_text);
  // Values are sorted as unsigned numbers, so negative ones come last.
  static std::vector<int64_t> Values(const TypeInfo& a_type);
  static int64_t Max(const TypeInfo& a_type);
  static std::string Describe(const TypeInfo& a_type, int64_t a_value);
  // Throws std::overflow_error for negative values.
  static uint64_t ToFlags(int64_t a_value);
};

template <class T>
struct Enum {
  // If the text is unknown, returns false and sets a_result to 0, which may be the value of a member.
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

  // Returns a lazy range of the members whose bits are all set in a_flags. Includes combined members, but never one of
  // value 0. Iterating throws std::overflow_error at a member with a negative value.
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
  // Returns the mark of type M on the value's member, or null.
  template <class M, class T>
  static const M* GetAttribute(T a_enum) {
    const EnumMember* member = TypeOf<T>().FindMember(static_cast<int64_t>(a_enum));
    return member ? FindMarkIn<M>(member->marks) : nullptr;
  }
  // Returns the member's description text, else its name, or the number if there is no such member.
  template <class T>
  static std::string GetDescription(T a_enum) {
    return EnumTable::Describe(TypeOf<T>(), static_cast<int64_t>(a_enum));
  }
};

// Marks for the content editor: EnumFlagAttribute for a field that is edited as a set of flags, BitEnumAttribute for an
// enumeration of single bits.
class EnumFlagAttribute final : public Mark {
  QORV_TYPE(EnumFlagAttribute, Mark)
};
class BitEnumAttribute final : public Mark {
  QORV_TYPE(BitEnumAttribute, Mark)
};

}  // namespace qorv
