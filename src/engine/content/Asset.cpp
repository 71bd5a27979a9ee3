/*
 * Describes the asset base classes to the type registry, ties `.data` files to DataAsset through a
 * FileForm mark, and gives access to the bytes of text resources.
 */
#include "engine/content/Asset.h"

#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Asset) {
  type.Namespace("Engine");
}
QORV_DESCRIBE(DataAsset) {
  type.Namespace("Engine");
  type.With(New<JsonCreation>(true));
  // Example of a `.data` file: {"type": "HintSettings", "id": 1203, "m_delay": 0.5}
  type.With(New<FileForm>(".data", [](const ContentFile& a_file) { return ReadAssetFile(a_file, StaticType()); }));
}
QORV_DESCRIBE(TextResource) {
  type.Namespace("Engine");
}

Ref<DataAsset> DataAsset::Create(const TypeInfo& a_type) {
  return As<DataAsset>(a_type.Create());
}

// The view points into m_bytes, so it must not outlive this resource.
std::string_view TextResource::Text() const {
  constexpr std::string_view c_mark = "\xEF\xBB\xBF";
  std::string_view text = m_bytes;
  if (text.starts_with(c_mark)) text.remove_prefix(c_mark.size());
  return text;
}

// Counts the reserved capacity, which may exceed the length of the content.
size_t TextResource::MemoryUsed() const {
  return sizeof *this + m_bytes.capacity();
}

}  // namespace qorv
