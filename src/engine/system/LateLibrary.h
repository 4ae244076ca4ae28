#pragma once

namespace quillon {

/// A library of the system that is loaded when it is needed, and then stays. It is meant for those that bring dozens of
/// others along: loaded with the program, they would hold up its first picture. A class for each lists what is called:
///
///     struct Curl : LateLibrary {
///       Curl() : LateLibrary("libcurl.so.4") {}
///       decltype(&curl_easy_init) Init = Find("curl_easy_init");
///     };
///
/// Making one throws when the library or one of its functions is missing.
class LateLibrary {
 protected:
  explicit LateLibrary(const char* file);

  struct Symbol {
    void* Address;
    template <class Function>
    operator Function*() const {
      return reinterpret_cast<Function*>(Address);
    }
  };
  Symbol Find(const char* name) const;

 private:
  void* handle_;
};

}  // namespace quillon
