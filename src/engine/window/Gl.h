// Wrappers for OpenGL 3.3 objects, which delete them automatically, and for shader programs. They require the OpenGL
// context of the window and are used only in this folder.
#pragma once

#include <epoxy/gl.h>

#include <string>
#include <utility>
#include <vector>

namespace qorv {

// Converts an offset in the bound buffer to the pointer that OpenGL functions expect.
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
  ~GlName() {
    if (m_name) Kind::Free(&m_name);
  }

  // Creates the OpenGL object at the first call.
  GLuint Get() {
    if (!m_name) Kind::Make(&m_name);
    return m_name;
  }
  explicit operator bool() const { return m_name != 0; }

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
struct GlProgramKind {
  static void Make(GLuint* a_name) { *a_name = glCreateProgram(); }
  static void Free(const GLuint* a_name) { glDeleteProgram(*a_name); }
};

using GlBuffer = GlName<GlBufferKind>;
using GlTexture = GlName<GlTextureKind>;
using GlArrays = GlName<GlArraysKind>;
using GlFrame = GlName<GlFrameKind>;
using GlRender = GlName<GlRenderKind>;

// Replaces the content of the buffer and leaves it bound to a_target.
template <class T>
void Upload(GLenum a_target, GlBuffer& a_buffer, const std::vector<T>& a_items, GLenum a_usage) {
  glBindBuffer(a_target, a_buffer.Get());
  glBufferData(a_target, static_cast<GLsizeiptr>(a_items.size() * sizeof(T)), a_items.data(), a_usage);
}

// A framebuffer with colour and depth. Uses multisampling on graphics hardware, but not with software rendering, which
// would be too slow.
class GlTarget {
 public:
  int Width() const { return m_width; }
  int Height() const { return m_height; }
  // Recreates the framebuffer if the size has changed.
  void SetSize(int a_width, int a_height);

  void Bind();
  // Must be called after drawing and before the picture is used or read.
  void Finish();
  GLuint Picture() { return m_picture.Get(); }
  void BindToRead() { glBindFramebuffer(GL_READ_FRAMEBUFFER, m_finished.Get()); }

 private:
  GlTexture m_picture;
  GlFrame m_finished;
  GlFrame m_frame;  // the framebuffer to draw into; Finish copies it to m_finished
  GlRender m_samples;
  GlRender m_depth;
  int m_width = 0;
  int m_height = 0;
};

class GlProgram {
 public:
  GlProgram() = default;
  GlProgram(const std::string& a_vertex, const std::string& a_fragment);

  void Use() { glUseProgram(m_name.Get()); }
  GLint UniformLocation(const char* a_uniform) { return glGetUniformLocation(m_name.Get(), a_uniform); }
  explicit operator bool() const { return static_cast<bool>(m_name); }

 private:
  GlName<GlProgramKind> m_name;
};

}  // namespace qorv
