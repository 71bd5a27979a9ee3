#include "serialization/formats/FormatTypes.h"

#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"

namespace qorv {

QORV_DESCRIBE(LMEntry) {
  type.With(New<PropertyFlagsAttribute>());
  type.Add("nm", &Self::nm);
  type.Add("ap", &Self::ap);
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
  type.Add("number", &Self::number);
  type.Add("text", &Self::text);
  type.Add("share", &Self::share);
  type.Add("place", &Self::place);
  type.Add("cost", &Self::cost);
  type.Add("numbers", &Self::numbers);
  type.Add("objects", &Self::objects);
  type.Add("inner", &Self::inner);
  type.Add("asset", &Self::asset);
  type.Add("amounts", &Self::amounts);
  type.Add("left", &Self::left).With(New<PropertyFlagsAttribute>(PropertyFlags::PF_NONE));
  type.Method("OnPreLoad", &Self::OnPreLoad);
  type.Method("OnPostLoad", &Self::OnPostLoad);
  type.Method("OnPreSave", &Self::OnPreSave);
  type.Method("OnPostSave", &Self::OnPostSave);
}
QORV_DESCRIBE(DerivedSample) {
  type.In<Sample>();
  type.Add("number", &Self::number);
  type.Add("Extra", &Self::Extra);
}
QORV_DESCRIBE(Mover) {
  type.With(New<PropertyFlagsAttribute>());
  type.Add("target", &Self::target).ByName();
  type.Add("speed", &Self::speed);
}
QORV_DESCRIBE(Emblem) {}

}  // namespace qorv
