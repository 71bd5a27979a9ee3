#include "engine/window/Gl.h"

#include <stdexcept>

namespace qorv {

void GlTarget::SetSize(int a_width, int a_height) {
  if (a_width == width && a_height == height) return;
  width = a_width;
  height = a_height;
  glBindTexture(GL_TEXTURE_2D, picture.Get());
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
  glBindRenderbuffer(GL_RENDERBUFFER, depth.Get());
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);

  glBindFramebuffer(GL_FRAMEBUFFER, frame.Get());
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.Get(), 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth.Get());
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

void GlTarget::Bind() {
  glBindFramebuffer(GL_FRAMEBUFFER, frame.Get());
  glViewport(0, 0, width, height);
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
  m_name = glCreateProgram();
  glAttachShader(m_name, vertex);
  glAttachShader(m_name, fragment);
  glLinkProgram(m_name);
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint fine = 0;
  glGetProgramiv(m_name, GL_LINK_STATUS, &fine);
  if (!fine) throw std::runtime_error("A shader does not link");
}

}  // namespace qorv
