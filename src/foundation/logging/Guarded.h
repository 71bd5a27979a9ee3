// Runs a callback, such as a hook, a routine's step or an event handler. An exception from it is logged together with
// the object and does not reach the caller; the result is false then. The engine calls hooks, routines and event
// handlers of the game through it.
#pragma once

#include <cstdint>
#include <exception>
#include <string>

namespace qorv {

class Object;

// Returns the message. For exceptions of Errors.h, the calls that led to them follow:
// "The reference is null. [qorv 0x5f3a10 0x21c4e8]". docs/testing.md explains how to read them.
std::string LogText(const std::exception& a_error);

// Logs the exception that is being handled as "name[id]: a_what: message". Call it in a catch block.
void ReportError(const Object* a_object, const char* a_what);
// Returns how often ReportError was called, from any thread.
uint32_t ReportedErrors();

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
