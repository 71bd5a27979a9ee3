#include "engine/view/Material.h"

#include <algorithm>
#include <map>

#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "engine/view/Texture.h"
#include "foundation/json/Json.h"
#include "foundation/types/Describe.h"

namespace qorv {

// The content of a `.material` file: {"shader": "Lit", "colors": {"_Color": [1, 0.5, 0, 1]}, "textures": {"_MainTex":
// "@Textures/Grass"}}
struct MaterialFile {
  QORV_STRUCT(MaterialFile)
  std::string shader = "Unlit";
  int queue = -1;
  std::map<std::string, Color> colors;
  std::map<std::string, float> numbers;
  std::map<std::string, Vector4> vectors;
  std::map<std::string, Vector2> textureScales;
  std::map<std::string, Ref<Texture>> textures;

  bool operator==(const MaterialFile&) const = default;
};
QORV_DESCRIBE_STRUCT(MaterialFile) {
  type.Namespace("Engine");
  QORV_FIELDS(shader, queue, colors, numbers, vectors, textureScales, textures);
}

static Ref<EngineObject> ReadMaterial(const ContentFile& a_file) {
  MaterialFile read;
  ContentReader().ReadFields(ContentReader::Parse(a_file), TypeOf<MaterialFile>(), &read, {"id"});
  Ref<Material> material = New<Material>(read.shader);
  material->SetQueue(read.queue);
  for (const auto& [name, value] : read.colors) material->SetColor(name, value);
  for (const auto& [name, value] : read.numbers) material->SetNumber(name, value);
  for (const auto& [name, value] : read.vectors) material->SetVector(name, value);
  for (const auto& [name, value] : read.textureScales) material->SetTextureScale(name, value);
  for (const auto& [name, value] : read.textures) material->SetTexture(name, value);
  return material;
}

QORV_DESCRIBE(Material) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".material", &ReadMaterial));
}

namespace {

constexpr std::string_view c_scaleEnding = "_ST";

template <class List>
auto Find(List& a_list, std::string_view a_name) -> decltype(&a_list.front().second) {
  for (auto& [name, value] : a_list) {
    if (name == a_name) return &value;
  }
  return nullptr;
}

template <class List, class T>
void Set(List& a_list, std::string_view a_name, T&& a_value) {
  if (auto* found = Find(a_list, a_name)) {
    *found = std::forward<T>(a_value);
  } else {
    a_list.emplace_back(a_name, std::forward<T>(a_value));
  }
}

template <class T>
T ValueOrDefault(const T* a_value) {
  return a_value ? *a_value : T();
}

Vector4 ToVector(Color a_color) {
  return {a_color.r, a_color.g, a_color.b, a_color.a};
}
Color ToColor(Vector4 a_vector) {
  return {a_vector.x, a_vector.y, a_vector.z, a_vector.w};
}

}  // namespace

const Vector4* MaterialValues::FindVector(std::string_view a_name) const {
  return Find(m_vectors, a_name);
}
const float* MaterialValues::FindNumber(std::string_view a_name) const {
  return Find(m_numbers, a_name);
}
const Ref<Texture>* MaterialValues::FindTexture(std::string_view a_name) const {
  return Find(m_textures, a_name);
}

Vector4 MaterialValues::GetVector(std::string_view a_name) const {
  return ValueOrDefault(FindVector(a_name));
}
Color MaterialValues::GetColor(std::string_view a_name) const {
  return ToColor(GetVector(a_name));
}
float MaterialValues::GetNumber(std::string_view a_name) const {
  return ValueOrDefault(FindNumber(a_name));
}
Ref<Texture> MaterialValues::GetTexture(std::string_view a_name) const {
  return ValueOrDefault(FindTexture(a_name));
}

void MaterialValues::SetVector(std::string_view a_name, Vector4 a_value) {
  Set(m_vectors, a_name, a_value);
}
void MaterialValues::SetColor(std::string_view a_name, Color a_value) {
  SetVector(a_name, ToVector(a_value));
}
void MaterialValues::SetNumber(std::string_view a_name, float a_value) {
  Set(m_numbers, a_name, a_value);
}
void MaterialValues::SetTexture(std::string_view a_name, Ref<Texture> a_value) {
  Set(m_textures, a_name, std::move(a_value));
}

Material::Material(std::string a_shader) : m_shader(std::move(a_shader)) {}

Ref<Material> Material::Copy() const {
  Ref<Material> copy = New<Material>(m_shader);
  copy->SetName(Name());
  copy->m_queue = m_queue;
  copy->m_values = m_values;
  return copy;
}

void Material::SetShader(std::string a_shader) {
  m_shader = std::move(a_shader);
  ++m_change;
}

int Material::Queue() const {
  if (m_queue >= 0) return m_queue;
  static constexpr std::string_view c_solid[] = {"Lit", "Unlit", "Tinted"};
  if (m_shader == "Sky") return c_lastSolidQueue;
  return std::ranges::find(c_solid, m_shader) != std::end(c_solid) ? 2000 : 3000;
}
void Material::SetQueue(int a_queue) {
  m_queue = a_queue;
  ++m_change;
}

Vector4 Material::GetVector(std::string_view a_name) const {
  if (const Vector4* found = m_values.FindVector(a_name)) return *found;
  return a_name.ends_with(c_scaleEnding) ? Vector4(1, 1) : Vector4();
}
Color Material::GetColor(std::string_view a_name) const {
  const Vector4* found = m_values.FindVector(a_name);
  return found ? ToColor(*found) : Color::White;
}
Vector2 Material::GetTextureScale(std::string_view a_name) const {
  const Vector4 placing = GetVector(std::string(a_name).append(c_scaleEnding));
  return {placing.x, placing.y};
}

void Material::SetVector(std::string_view a_name, Vector4 a_value) {
  m_values.SetVector(a_name, a_value);
  ++m_change;
}
void Material::SetColor(std::string_view a_name, Color a_value) {
  SetVector(a_name, ToVector(a_value));
}
void Material::SetNumber(std::string_view a_name, float a_value) {
  m_values.SetNumber(a_name, a_value);
  ++m_change;
}
void Material::SetTexture(std::string_view a_name, Ref<Texture> a_value) {
  m_values.SetTexture(a_name, std::move(a_value));
  ++m_change;
}
void Material::SetTextureScale(std::string_view a_name, Vector2 a_scale) {
  const std::string name = std::string(a_name).append(c_scaleEnding);
  const Vector4 before = GetVector(name);
  SetVector(name, {a_scale.x, a_scale.y, before.z, before.w});
}

}  // namespace qorv
