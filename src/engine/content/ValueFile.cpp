#include "engine/content/ValueFile.h"

#include "engine/animation/Curve.h"
#include "engine/animation/Gradient.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"

namespace qorv {

// The file contains the value as it would be written in a field. To add an "id" to a curve, the list of its keys
// becomes the member "keys".
template <class T>
static Ref<EngineObject> ReadValueFile(const ContentFile& a_file) {
  Json json = ContentReader::Parse(a_file);
  if (json.IsObject()) json.Remove("id");
  const Json* keys = json.Find("keys");
  T value;
  ContentReader().Read(keys ? *keys : json, TypeOf<T>(), &value);
  return New<ValueFile>(std::move(value));
}

static Ref<EngineObject> ReadStyleFile(const ContentFile& a_file) {
  Json fields = ContentReader::Parse(a_file);
  if (!fields.IsObject()) throw ContentError("expected an object");
  return New<ValueFile>(Value(std::move(fields)));
}

QORV_DESCRIBE(ValueFile) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".curve", &ReadValueFile<Curve>));
  type.With(New<FileForm>(".gradient", &ReadValueFile<Gradient>));
  type.With(New<FileForm>(".style", &ReadStyleFile));
}

}  // namespace qorv
