// OpenGL 3.3 with names that free themselves, and programs put together from texts. All of it needs the window's
// context, and is included by the files of this folder only.
#pragma once

#include <epoxy/gl.h>

#include <string>
#include <string_view>
#include <utility>

namespace qorv {

template <class Kind>
class GlName {
 public:
  GlName() = default;
  GlName(GlName&& a_other) noexcept : m_name(std::exchange(a_other.m_name, 0)) {}
  GlName& operator=(GlName&& a_other) noexcept {
    std::swap(m_name, a_other.m_name);
    return *this;
  }
  ~GlName() { Free(); }

  // Made at the first use.
  GLuint Get() {
    if (!m_name) Kind::Make(&m_name);
    return m_name;
  }
  explicit operator bool() const { return m_name != 0; }
  void Free() {
    if (m_name) Kind::Free(&m_name);
    m_name = 0;
  }

 private:
  GLuint m_name = 0;
};

struct GlBufferKind {
  static void Make(GLuint* a_name) { glGenBuffers(1, a_name); }
  static void Free(GLuint* a_name) { glDeleteBuffers(1, a_name); }
};
struct GlTextureKind {
  static void Make(GLuint* a_name) { glGenTextures(1, a_name); }
  static void Free(GLuint* a_name) { glDeleteTextures(1, a_name); }
};
struct GlArraysKind {
  static void Make(GLuint* a_name) { glGenVertexArrays(1, a_name); }
  static void Free(GLuint* a_name) { glDeleteVertexArrays(1, a_name); }
};
struct GlFrameKind {
  static void Make(GLuint* a_name) { glGenFramebuffers(1, a_name); }
  static void Free(GLuint* a_name) { glDeleteFramebuffers(1, a_name); }
};
struct GlDepthKind {
  static void Make(GLuint* a_name) { glGenRenderbuffers(1, a_name); }
  static void Free(GLuint* a_name) { glDeleteRenderbuffers(1, a_name); }
};

using GlBuffer = GlName<GlBufferKind>;
using GlTexture = GlName<GlTextureKind>;
using GlArrays = GlName<GlArraysKind>;
using GlFrame = GlName<GlFrameKind>;
using GlDepth = GlName<GlDepthKind>;

// What is drawn into: a picture and, where it is asked for, its depth.
struct GlTarget {
  GlTexture picture;
  GlDepth depth;
  GlFrame frame;
  int width = 0;
  int height = 0;

  // Made anew when the size is another one.
  void SetSize(int a_width, int a_height);
  void Bind();
};

class GlProgram {
 public:
  GlProgram() = default;
  GlProgram(const std::string& a_vertex, const std::string& a_fragment);
  GlProgram(GlProgram&& a_other) noexcept : m_name(std::exchange(a_other.m_name, 0)) {}
  GlProgram& operator=(GlProgram&& a_other) noexcept {
    std::swap(m_name, a_other.m_name);
    return *this;
  }
  ~GlProgram() {
    if (m_name) glDeleteProgram(m_name);
  }

  void Use() const { glUseProgram(m_name); }
  GLint Place(const char* a_uniform) const { return glGetUniformLocation(m_name, a_uniform); }
  explicit operator bool() const { return m_name != 0; }

 private:
  GLuint m_name = 0;
};

}  // namespace qorv
