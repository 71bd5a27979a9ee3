// The look of a surface: the name of a shader and named values for it. Values that the shader does not use are kept as
// well. Several renderers can share a material. A renderer changes single values with Overrides (Drawn.h) or uses its
// own copy.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Texture;

// Colours are stored as vectors. Vectors, numbers and textures may use the same name independently. The scale of
// texture "X" is stored in x and y of the vector "X_ST", its offset in z and w.
class MaterialValues {
 public:
  // Return 0 or null for values that were not set.
  Vector4 GetVector(std::string_view a_name) const;
  Color GetColor(std::string_view a_name) const;
  float GetNumber(std::string_view a_name) const;
  Ref<Texture> GetTexture(std::string_view a_name) const;

  void SetVector(std::string_view a_name, Vector4 a_value);
  void SetColor(std::string_view a_name, Color a_value);
  void SetNumber(std::string_view a_name, float a_value);
  void SetTexture(std::string_view a_name, Ref<Texture> a_value);

  const Vector4* FindVector(std::string_view a_name) const;
  const float* FindNumber(std::string_view a_name) const;
  const Ref<Texture>* FindTexture(std::string_view a_name) const;
  bool Empty() const { return m_vectors.empty() && m_numbers.empty() && m_textures.empty(); }

 private:
  // Lists, since they contain only a few names each.
  template <class T>
  using Named = std::vector<std::pair<std::string, T>>;

  Named<Vector4> m_vectors;
  Named<float> m_numbers;
  Named<Ref<Texture>> m_textures;
};

using Overrides = MaterialValues;

class Material final : public Asset {
  QORV_TYPE(Material, Asset)
 public:
  static constexpr std::string_view c_mainTexture = "_MainTex";
  static constexpr int c_lastSolidQueue = 2500;

  Material() = default;  // the shader "Unlit", white
  explicit Material(std::string a_shader);
  Ref<Material> Copy() const;

  // "Lit", "Unlit", "Tinted", "Ground", "Ghost", "Sky", "Particles", "Line", "Picture", "GreyPicture" or "Text". Other
  // names are drawn as "Unlit".
  const std::string& Shader() const { return m_shader; }
  void SetShader(std::string a_shader);

  // Lower queues are drawn first. Up to 2500, objects are opaque and drawn from near to far. Above, they are blended
  // and drawn from far to near.
  int Queue() const;
  void SetQueue(int a_queue);  // -1: the default of the shader

  // Like the shaders, these return white for a colour and (1, 1) for a texture scale that were not set.
  Vector4 GetVector(std::string_view a_name) const;
  Color GetColor(std::string_view a_name) const;
  float GetNumber(std::string_view a_name) const { return m_values.GetNumber(a_name); }
  Ref<Texture> GetTexture(std::string_view a_name) const { return m_values.GetTexture(a_name); }
  Vector2 GetTextureScale(std::string_view a_name) const;

  void SetVector(std::string_view a_name, Vector4 a_value);
  void SetColor(std::string_view a_name, Color a_value);
  void SetNumber(std::string_view a_name, float a_value);
  void SetTexture(std::string_view a_name, Ref<Texture> a_value);
  void SetTextureScale(std::string_view a_name, Vector2 a_scale);

  const MaterialValues& Values() const { return m_values; }
  uint32_t Change() const { return m_change; }

 private:
  std::string m_shader = "Unlit";
  int m_queue = -1;
  MaterialValues m_values;
  uint32_t m_change = 1;
};

}  // namespace qorv
