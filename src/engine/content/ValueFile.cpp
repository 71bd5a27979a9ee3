#include "engine/content/ValueFile.h"

#include "engine/animation/Curve.h"
#include "engine/animation/Gradient.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"

namespace qorv {

// As a field of the type would be written; with an "id", the list of a curve's keys is its member "keys".
template <class T>
static Ref<EngineObject> ReadValueFile(const ContentFile& a_file) {
  Json json = ContentReader::Parse(a_file);
  if (json.IsObject()) json.Remove("id");
  const Json* keys = json.Find("keys");
  T value;
  ContentReader().Read(keys ? *keys : json, TypeOf<T>(), &value);
  return New<ValueFile>(std::move(value));
}

QORV_DESCRIBE(ValueFile) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".curve", &ReadValueFile<Curve>));
  type.With(New<FileForm>(".gradient", &ReadValueFile<Gradient>));
}

}  // namespace qorv
