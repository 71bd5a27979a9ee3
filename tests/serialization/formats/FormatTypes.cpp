/*
 * Registers the test classes with the type system, so that the list formats can find their fields
 * by name. A flags attribute on a type or a field marks what is saved.
 */
#include "tests/serialization/formats/FormatTypes.h"

#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"

namespace qorv {

QORV_DESCRIBE(LMEntry) {
  type.With(New<PropertyFlagsAttribute>());
  QORV_FIELDS(nm, ap);
}
QORV_DESCRIBE(LMList) {
  type.Add("items", &Self::items).With(New<PropertyFlagsAttribute>());
}
QORV_DESCRIBE_STRUCT(Cost) {
  type.Add("amount", &Self::amount).With(New<PropertyFlagsAttribute>());
}
QORV_DESCRIBE(Sample) {
  type.Namespace("Test.Forms");
  type.With(New<PropertyFlagsAttribute>());
  QORV_FIELDS(number, text, share, place, cost, numbers, objects, inner, asset, amounts);
  // PF_NONE overrides the attribute of the whole type for this one field.
  type.Add("left", &Self::left).With(New<PropertyFlagsAttribute>(PropertyFlags::PF_NONE));
  QORV_METHODS(OnPreLoad, OnPostLoad, OnPreSave, OnPostSave);
}
QORV_DESCRIBE(DerivedSample) {
  // Nesting makes the serialized name "class Test.Forms::Sample::DerivedSample".
  type.In<Sample>();
  QORV_FIELDS(number, Extra);
}
QORV_DESCRIBE(Mover) {
  type.With(New<PropertyFlagsAttribute>());
  type.Add("target", &Self::target).ByName();
  QORV_FIELDS(speed);
}
QORV_DESCRIBE(Emblem) {}

}  // namespace qorv
