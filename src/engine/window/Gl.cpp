#include "engine/window/Gl.h"

#include <algorithm>
#include <stdexcept>

namespace qorv {

namespace {

int Samples() {
  static const int samples = [] {
    const std::string device = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const bool isSoftware = device.find("llvmpipe") != device.npos || device.find("softpipe") != device.npos;
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    return isSoftware ? 0 : std::min(most, 4);
  }();
  return samples;
}

}  // namespace

void GlTarget::SetSize(int a_width, int a_height) {
  if (a_width == m_width && a_height == m_height) return;
  m_width = a_width;
  m_height = a_height;
  glBindTexture(GL_TEXTURE_2D, m_picture.Get());
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, m_width, m_height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, m_finished.Get());
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_picture.Get(), 0);

  glBindFramebuffer(GL_FRAMEBUFFER, m_frame.Get());
  if (Samples() > 0) {
    glBindRenderbuffer(GL_RENDERBUFFER, m_samples.Get());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, Samples(), GL_RGBA8, m_width, m_height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_samples.Get());
  } else {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_picture.Get(), 0);
  }
  glBindRenderbuffer(GL_RENDERBUFFER, m_depth.Get());
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, Samples(), GL_DEPTH24_STENCIL8, m_width, m_height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_depth.Get());
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) !=
      GL_FRAMEBUFFER_COMPLETE) {  // without a stencil buffer only the shadows are wrong
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, 0);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, Samples(), GL_DEPTH_COMPONENT24, m_width, m_height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, m_depth.Get());
  }
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

void GlTarget::Bind() {
  glBindFramebuffer(GL_FRAMEBUFFER, m_frame.Get());
  glViewport(0, 0, m_width, m_height);
}

void GlTarget::Finish() {
  if (Samples() == 0) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, m_frame.Get());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_finished.Get());
  glBlitFramebuffer(0, 0, m_width, m_height, 0, 0, m_width, m_height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

namespace {

GLuint Compile(GLenum a_kind, const std::string& a_text) {
  const GLuint shader = glCreateShader(a_kind);
  const char* text = a_text.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (fine) return shader;
  char reason[2000] = "";
  glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
  glDeleteShader(shader);
  throw std::runtime_error(std::string("A shader does not compile: ") + reason);
}

}  // namespace

GlProgram::GlProgram(const std::string& a_vertex, const std::string& a_fragment) {
  const GLuint vertex = Compile(GL_VERTEX_SHADER, a_vertex);
  const GLuint fragment = Compile(GL_FRAGMENT_SHADER, a_fragment);
  const GLuint name = m_name.Get();
  glAttachShader(name, vertex);
  glAttachShader(name, fragment);
  glLinkProgram(name);
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint fine = 0;
  glGetProgramiv(name, GL_LINK_STATUS, &fine);
  if (!fine) throw std::runtime_error("A shader does not link");
}

}  // namespace qorv
