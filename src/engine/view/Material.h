// How a surface looks: a shader by name and values by name. Values that the shader does not know are kept all the same.
// One material is shared by many renderers; a renderer varies it with Overrides (Drawn.h) or takes a copy of its own.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Texture;

// Colours and vectors are one kind of value, numbers and textures are others; a name may stand for one of each kind.
// The scale of texture "X" lies in the first half of vector "X_ST", its offset in the second.
class MaterialValues {
 public:
  // What was never set reads as zeros, or none.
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
  // Few names each: a plain list is the quickest.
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

  Material() = default;  // "Unlit", white
  explicit Material(std::string a_shader);
  Ref<Material> Copy() const;

  // "Lit", "Unlit", "Tinted", "Ground", "Ghost", "Sky", "Particles", "Line", "Picture", "GreyPicture", "Text". Another
  // name is drawn as "Unlit".
  const std::string& Shader() const { return m_shader; }
  void SetShader(std::string a_shader);

  // Lower queues are drawn earlier. Up to 2500 things are solid and drawn near to far, above it far to near and
  // blended.
  int Queue() const;
  void SetQueue(int a_queue);  // -1: as the shader has it

  // A colour that was never set reads as white, a texture scale as (1, 1): as the shaders take them.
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
