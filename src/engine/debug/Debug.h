// The game code's own debug class: whether this is a debug build, and lines drawn in the world. Its plain messages and
// assertions are dropped; what is to be read goes to a log channel.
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

  // The engine has no console of its own; the flag is only kept.
  static inline bool developerConsoleVisible = false;
  static void ClearDeveloperConsole() {}
  static void Break() { DebugBreak(); }
  static void DebugBreak();  // stops in the debugger, if one is attached

  // Without a duration for this frame only.
  static void DrawLine(Vector3 a_start, Vector3 a_end, Color a_color = Color::White, float a_duration = 0,
                       bool a_depthTest = true);
  static void DrawRay(Vector3 a_start, Vector3 a_direction, Color a_color = Color::White, float a_duration = 0,
                      bool a_depthTest = true) {
    DrawLine(a_start, a_start + a_direction, a_color, a_duration, a_depthTest);
  }

  // With a context object these go to the engine's own output, which the log has switched off.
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
