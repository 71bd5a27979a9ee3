// Debugging functions for game code: whether this is a debug build, and lines drawn in the world. The message and
// assertion functions do nothing. Use a log channel for messages.
#pragma once

#include <string_view>

#include "foundation/math/Vectors.h"

namespace qorv {

class Object;
class LogSubSystem;

class Debug {
 public:
  static constexpr const char* DEBUG_SUBSYS = "Debug";
  static LogSubSystem& sm_subsys;

  static bool isDebugBuild();

  // There is no developer console. The flag has no effect.
  static inline bool developerConsoleVisible = false;
  static void ClearDeveloperConsole() {}
  static void Break() { DebugBreak(); }
  static void DebugBreak();  // breaks into the debugger if one is attached

  // The line is drawn for a_duration seconds, or for one frame if that is 0.
  static void DrawLine(Vector3 a_start, Vector3 a_end, Color a_color = Color::White, float a_duration = 0,
                       bool a_depthTest = true);
  static void DrawRay(Vector3 a_start, Vector3 a_direction, Color a_color = Color::White, float a_duration = 0,
                      bool a_depthTest = true) {
    DrawLine(a_start, a_start + a_direction, a_color, a_duration, a_depthTest);
  }

  // These functions do nothing.
  template <class Message>
  static void Log(const Message&, const Object* = nullptr) {}
  template <class Message>
  static void LogWarning(const Message&, const Object* = nullptr) {}
  template <class Message>
  static void LogError(const Message&, const Object* = nullptr) {}
  template <class Exception>
  static void LogException(const Exception&, const Object* = nullptr) {}
  static void Assert(bool /*condition*/, std::string_view /*message*/ = "", std::string_view /*detailMessage*/ = "") {}
};

}  // namespace qorv
