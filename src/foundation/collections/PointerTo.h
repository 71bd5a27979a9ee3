// Lets the collection helpers accept a collection itself or anything that may be null instead of one: a pointer, a Ref,
// a std::optional.
#pragma once

#include <concepts>
#include <cstddef>
#include <iterator>
#include <type_traits>
#include <utility>

#include "foundation/Ref.h"

namespace qorv {

// The address of the collection, or null.
template <class T>
constexpr auto PointerTo(T& a_collection) {
  if constexpr (requires { *a_collection; }) {
    return a_collection ? &*a_collection : nullptr;
  } else {
    return &a_collection;
  }
}

// True for an empty std::function and for a null function pointer. Lambdas are never null.
template <class F>
constexpr bool IsNullFunction(const F& a_function) {
  if constexpr (std::constructible_from<F, std::nullptr_t>) {
    return a_function == nullptr;
  } else {
    return false;
  }
}

template <class S>
using ElementOf = std::remove_cvref_t<decltype(*std::begin(*PointerTo(std::declval<S&>())))>;

// Creates an element for a list; for a list of references, a reference to a new object.
template <class T>
T NewElement() {
  if constexpr (requires { New<std::remove_pointer_t<decltype(T().Get())>>(); }) {
    return New<std::remove_pointer_t<decltype(T().Get())>>();
  } else {
    return T();
  }
}

}  // namespace qorv
