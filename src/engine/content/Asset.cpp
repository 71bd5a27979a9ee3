#include "engine/content/Asset.h"

#include "engine/content/AssetTable.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "engine/content/TemplateObject.h"
#include "engine/types/Describe.h"
#include "serialization/json/Json.h"

namespace qorv {

static Ref<EngineObject> ReadDataFile(const ContentFile& a_file);

QORV_DESCRIBE(Asset) { type.Namespace("Engine"); }
QORV_DESCRIBE(DataAsset) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".data", &ReadDataFile));
}
QORV_DESCRIBE(TextResource) { type.Namespace("Engine"); }

// {"type": "HintSettings", "id": 1203, "m_delay": 0.5}
static Ref<EngineObject> ReadDataFile(const ContentFile& a_file) {
  const Json json = ContentReader::Parse(a_file);
  const Ref<EngineObject> asset = As<EngineObject>(FindClass(json["type"], DataAsset::StaticType()).Create());
  AssetTable::Announce(*asset);
  ContentReader reader;
  reader.ReadFields(json, *asset, {"type", "id"});
  const Json* id = json.Find("id");
  if (id && asset->Type().Implements(ITemplate::StaticType())) reader.ReadFields(Json::Object({{"m_tid", *id}}), *asset);
  reader.Finish();
  return asset;
}

Ref<DataAsset> DataAsset::Create(const TypeInfo& a_type) { return As<DataAsset>(a_type.Create()); }

std::string_view TextResource::Text() const {
  constexpr std::string_view c_mark = "\xEF\xBB\xBF";
  std::string_view text = m_bytes;
  if (text.starts_with(c_mark)) text.remove_prefix(c_mark.size());
  return text;
}

size_t TextResource::MemoryUsed() const { return sizeof *this + m_bytes.capacity(); }

}  // namespace qorv
