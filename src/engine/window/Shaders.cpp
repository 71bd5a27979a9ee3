#include "engine/window/Shaders.h"

#include <string>

namespace qorv {

namespace {

constexpr std::string_view c_names[] = {"Lit",       "Unlit", "Tinted",  "Ground",      "Ghost", "Sky",
                                        "Particles", "Line",  "Picture", "GreyPicture", "Text",  "Shadow"};

constexpr const char* c_worldVertex = R"(
layout(location = 0) in vec3 a_at;
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec2 a_uv;
layout(location = 3) in vec4 a_color;
layout(location = 4) in uvec4 a_bones;
layout(location = 5) in vec4 a_weights;
uniform samplerBuffer u_instances;
uniform samplerBuffer u_bones;
uniform int u_first;
uniform mat4 u_viewProjection;
out vec3 v_normal;
out vec2 v_uv;
out vec4 v_color;
out float v_far;
flat out vec4 v_tint;
flat out float v_tintAmount;
#ifdef SHADOW
uniform vec3 u_sun;
out float v_height;
#endif

void main() {
  int at = (u_first + gl_InstanceID) * 7;
  mat3x4 place = mat3x4(texelFetch(u_instances, at), texelFetch(u_instances, at + 1), texelFetch(u_instances, at + 2));
  vec4 numbers = texelFetch(u_instances, at + 6);
  vec4 point = vec4(a_at, 1);
  vec4 normal = vec4(a_normal, 0);
#ifdef SKINNED
  mat3x4 bones = mat3x4(0);
  for (int i = 0; i < 4; ++i) {
    int bone = (int(numbers.y) + int(a_bones[i])) * 3;
    bones += a_weights[i] * mat3x4(texelFetch(u_bones, bone), texelFetch(u_bones, bone + 1), texelFetch(u_bones, bone + 2));
  }
  point = vec4(point * bones, 1);
  normal = vec4(normal * bones, 0);
#endif
  vec3 world = point * place;
#ifdef SHADOW
  // Laid along the light onto the ground, which is flat.
  v_height = world.y;
  world = vec3(world.xz - u_sun.xz / u_sun.y * world.y, 0.15).xzy;
#endif
  gl_Position = u_viewProjection * vec4(world, 1);
#ifdef SKY
  gl_Position.z = gl_Position.w;
#endif
  v_far = length(world.xz);
  vec4 scale = texelFetch(u_instances, at + 5);
  v_normal = normal * place;
  v_uv = a_uv * scale.xy + scale.zw;
  v_color = a_color * texelFetch(u_instances, at + 3);
  v_tint = texelFetch(u_instances, at + 4);
  v_tintAmount = numbers.x;
}
)";

// The colours in textures are multiplied by their opacity. This way, transparent pixels do not affect the colour of
// their neighbours when the texture is filtered.
constexpr const char* c_reading = R"(
uniform sampler2D u_picture;
vec4 Picture(vec2 a_uv) {
  vec4 texel = texture(u_picture, a_uv);
  return vec4(texel.rgb / max(texel.a, 0.001), texel.a);
}
)";

constexpr const char* c_worldFragment = R"(
uniform vec3 u_sun;
uniform vec3 u_sunColor;
uniform vec4 u_haze;
uniform vec2 u_hazeRange;
in vec3 v_normal;
in vec2 v_uv;
in vec4 v_color;
in float v_far;
flat in vec4 v_tint;
flat in float v_tintAmount;
out vec4 o_color;
#ifdef SHADOW
in float v_height;
#endif

void main() {
#ifdef SHADOW
  if (v_height < 0.2) discard;
  o_color = vec4(0.10, 0.09, 0.24, 0.36);
  return;
#endif
  vec4 color = Picture(v_uv) * v_color;
#if defined(LIT) || defined(GHOST)
  float facing = dot(normalize(v_normal), -u_sun);
  // Blue from the sky, brown from the ground, and the sun.
  vec3 around = mix(vec3(0.52, 0.47, 0.48), vec3(0.60, 0.64, 0.74), normalize(v_normal).y * 0.5 + 0.5);
  color.rgb *= around + u_sunColor * 0.62 * max(facing, 0);
#endif
  color.rgb = mix(color.rgb, v_tint.rgb, v_tintAmount);
#ifdef LIT
  color.rgb = mix(color.rgb, u_haze.rgb, u_haze.a * smoothstep(u_hazeRange.x, u_hazeRange.y, v_far));
#endif
#ifdef TINTED
  color.a *= v_tint.a;
#endif
#ifdef PARTICLES
  // Without a picture of their own they are soft discs.
  if (textureSize(u_picture, 0) == ivec2(1)) color.a *= 1 - smoothstep(0.5, 1.0, length(v_uv * 2 - 1));
#endif
#ifdef GHOST
  color.a *= 0.5;
#endif
#ifdef SOLID
  if (color.a < 0.5) discard;
  color.a = 1;
#endif
  o_color = color;
}
)";

constexpr const char* c_screenVertex = R"(
layout(location = 0) in vec3 a_at;
layout(location = 2) in vec2 a_uv;
layout(location = 3) in vec4 a_color;
uniform mat4 u_toView;
out vec2 v_at;
out vec2 v_uv;
out vec4 v_color;

void main() {
  gl_Position = u_toView * vec4(a_at, 1);
  v_at = a_at.xy;
  v_uv = a_uv;
  v_color = a_color;
}
)";

constexpr const char* c_screenFragment = R"(
uniform vec4 u_clip;
in vec2 v_at;
in vec2 v_uv;
in vec4 v_color;
out vec4 o_color;

void main() {
  vec4 texel = Picture(v_uv);
  if (any(lessThan(v_at, u_clip.xy)) || any(greaterThanEqual(v_at, u_clip.zw))) discard;
#ifdef TEXT
  texel = vec4(1, 1, 1, texel.r);
#endif
  o_color = texel * v_color;
#ifdef GREYPICTURE
  o_color.rgb = vec3(dot(o_color.rgb, vec3(0.299, 0.587, 0.114)));
#endif
}
)";

std::string Defined(std::string_view a_name) {
  std::string line = "#define ";
  for (char letter : a_name) line += static_cast<char>(letter >= 'a' && letter <= 'z' ? letter - 'a' + 'A' : letter);
  return line + "\n";
}

}  // namespace

Shader FindShader(std::string_view a_shader) {
  for (size_t i = 0; i < std::size(c_names); ++i) {
    if (c_names[i] == a_shader) return static_cast<Shader>(i);
  }
  return Shader::Unlit;
}

WorldProgram& ShaderPrograms::World(Shader a_shader, bool a_solid, bool a_skinned) {
  const size_t shader = static_cast<size_t>(a_shader);
  WorldProgram& world = m_world[shader * 4 + a_solid * 2u + a_skinned];
  if (world.program) return world;

  std::string head = "#version 330 core\n" + Defined(c_names[shader]);
  if (a_solid) head += Defined("Solid");
  if (a_skinned) head += Defined("Skinned");
  world.program = GlProgram(head + c_worldVertex, head + c_reading + c_worldFragment);
  world.viewProjection = world.program.UniformLocation("u_viewProjection");
  world.first = world.program.UniformLocation("u_first");
  world.sun = world.program.UniformLocation("u_sun");
  world.sunColor = world.program.UniformLocation("u_sunColor");
  world.haze = world.program.UniformLocation("u_haze");
  world.hazeRange = world.program.UniformLocation("u_hazeRange");
  world.program.Use();
  glUniform1i(world.program.UniformLocation("u_picture"), c_picture);
  glUniform1i(world.program.UniformLocation("u_instances"), c_instances);
  glUniform1i(world.program.UniformLocation("u_bones"), c_bones);
  return world;
}

ScreenProgram& ShaderPrograms::Screen(Shader a_shader) {
  const size_t shader = static_cast<size_t>(a_shader);
  ScreenProgram& screen = m_screen[shader];
  if (screen.program) return screen;

  const std::string head = "#version 330 core\n" + Defined(c_names[shader]);
  screen.program = GlProgram(head + c_screenVertex, head + c_reading + c_screenFragment);
  screen.toView = screen.program.UniformLocation("u_toView");
  screen.clip = screen.program.UniformLocation("u_clip");
  screen.program.Use();
  glUniform1i(screen.program.UniformLocation("u_picture"), c_picture);
  return screen;
}

}  // namespace qorv
