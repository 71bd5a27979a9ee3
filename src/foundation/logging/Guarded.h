// Runs a hook, a step or a handler of somebody else's: an error in it is logged with its object and stops nothing
// else. For every part of the engine that calls back into the game.
#pragma once

namespace qorv {

class Object;

// Logs the error that is being handled: "name[id]: a_what: message".
void ReportError(const Object* a_object, const char* a_what);

template <class Call>
bool Guarded(const Object* a_object, const char* a_what, Call&& a_call) {
  try {
    a_call();
    return true;
  } catch (...) {
    ReportError(a_object, a_what);
    return false;
  }
}

}  // namespace qorv
