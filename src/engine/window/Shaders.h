// The shaders, which materials refer to by name. Each shader program is compiled when it is first used.
#pragma once

#include <array>
#include <string_view>

#include "engine/window/Gl.h"

namespace qorv {

enum class Shader {
  Lit,
  Unlit,
  Tinted,
  Ground,
  Ghost,
  Sky,
  Particles,
  Line,
  Picture,
  GreyPicture,
  Text,
  Shadow,
  Count
};

Shader FindShader(std::string_view a_shader);  // returns Shader::Unlit for an unknown name

// A shader program for objects in the world. It reads the WorldInstance structures from a buffer texture.
struct WorldProgram {
  GlProgram program;
  GLint viewProjection = -1;
  GLint first = -1;
  GLint sun = -1;
  GLint sunColor = -1;
  GLint haze = -1;
  GLint hazeRange = -1;
};

struct ScreenProgram {
  GlProgram program;
  GLint toView = -1;
  GLint clip = -1;
};

class ShaderPrograms {
 public:
  WorldProgram& World(Shader a_shader, bool a_solid, bool a_skinned);
  ScreenProgram& Screen(Shader a_shader);

  // The texture units that the programs use.
  static constexpr int c_picture = 0;
  static constexpr int c_instances = 1;
  static constexpr int c_bones = 2;

 private:
  std::array<WorldProgram, static_cast<size_t>(Shader::Count) * 4> m_world;
  std::array<ScreenProgram, static_cast<size_t>(Shader::Count)> m_screen;
};

}  // namespace qorv
