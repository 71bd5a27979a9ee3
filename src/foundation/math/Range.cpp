/*
 * Builds a covering range from a list by copying the first entry and widening the copy with Cover.
 * Also describes the fields of both range types.
 */
#include "foundation/math/Range.h"

#include "foundation/Errors.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

// Starting from a default range instead would wrongly include 0: 5 to 7 and 9 to 12 would give 0
// to 12.
template <class T>
const T& First(std::span<const T> a_list) {
  if (a_list.empty()) throw IndexOutOfRange("No ranges to cover.");
  return a_list.front();
}

}  // namespace

IntRange::IntRange(std::span<const IntRange> a_list) : IntRange(First(a_list)) {
  for (const IntRange& range : a_list) Cover(range);
}
FloatRange::FloatRange(std::span<const FloatRange> a_list) : FloatRange(First(a_list)) {
  for (const FloatRange& range : a_list) Cover(range);
}

QORV_DESCRIBE_STRUCT(IntRange) {
  type.Namespace("Core.Math");
  QORV_FIELDS(m_min, m_max);
}
QORV_DESCRIBE_STRUCT(FloatRange) {
  type.Namespace("Core.Math");
  QORV_FIELDS(m_min, m_max);
}

}  // namespace qorv
