// OpenGL 3.3 with names that free themselves, and programs put together from texts. All of it needs the window's
// context, and is included by the files of this folder only.
#pragma once

#include <epoxy/gl.h>

#include <string>
#include <string_view>
#include <utility>

namespace qorv {

// A place in the buffer that is bound, as OpenGL wants to be told of it.
inline const void* Offset(size_t a_bytes) {
  return reinterpret_cast<const void*>(a_bytes);
}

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
struct GlRenderKind {
  static void Make(GLuint* a_name) { glGenRenderbuffers(1, a_name); }
  static void Free(GLuint* a_name) { glDeleteRenderbuffers(1, a_name); }
};

using GlBuffer = GlName<GlBufferKind>;
using GlTexture = GlName<GlTextureKind>;
using GlArrays = GlName<GlArraysKind>;
using GlFrame = GlName<GlFrameKind>;
using GlRender = GlName<GlRenderKind>;

// What is drawn into, with depth. Edges are smoothed where the device draws itself; software has enough to do.
class GlTarget {
 public:
  int Width() const { return m_width; }
  int Height() const { return m_height; }
  // Everything is made anew when the size is another one.
  void SetSize(int a_width, int a_height);

  void Bind();
  // To be called when all is drawn; then the picture can be used, and read.
  void Finish();
  GLuint Picture() { return m_picture.Get(); }
  void BindToRead() { glBindFramebuffer(GL_READ_FRAMEBUFFER, m_finished.Get()); }

 private:
  GlTexture m_picture;
  GlFrame m_finished;
  GlFrame m_frame;  // the one that is drawn into; its samples become the picture
  GlRender m_samples;
  GlRender m_depth;
  int m_width = 0;
  int m_height = 0;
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
