#include "foundation/json/JsonMarks.h"

#include "foundation/json/JsonMayBeUnknown.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Json) {
  type.With(JsonForm<Json>([](const Json& a_value) { return a_value; }, [](const Json& a_json) { return a_json; }));
}
QORV_DESCRIBE(JsonConverter) {}
QORV_DESCRIBE(JsonOptIn) {}
QORV_DESCRIBE(JsonBeforeWrite) {}
QORV_DESCRIBE(JsonAfterRead) {}
QORV_DESCRIBE(JsonCreation) {}
QORV_DESCRIBE(JsonMayBeUnknown) {}

}  // namespace qorv
