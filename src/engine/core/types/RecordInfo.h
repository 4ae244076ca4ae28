#pragma once
#include <cstddef>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/types/TypeInfo.h"

namespace quillon {

/// One member of a record: its name in texts, its place and its type.
struct MemberInfo {
  std::string_view Name;
  std::size_t Offset;
  const TypeInfo* Type;

  void* In(void* record) const { return static_cast<char*>(record) + Offset; }
  const void* In(const void* record) const { return static_cast<const char*>(record) + Offset; }
};

/// The members of one class of records or components. Records are handed over by their address, as their own class.
class RecordInfo {
 public:
  /// `addMembers` enters each member with `Add`.
  RecordInfo(std::string_view name, void (*addMembers)(RecordInfo&));
  void Add(std::string_view name, std::size_t offset, const TypeInfo& type);

  std::string_view Name() const { return name_; }
  const std::vector<MemberInfo>& Members() const { return members_; }
  const MemberInfo* Find(std::string_view name) const;

  /// Reads the members that the text has; all others stay as they are. `passOver` is a name that isn't a member's.
  bool Read(JsonReader& reader, JsonNode json, void* record, std::string_view passOver = {}) const;
  void Write(JsonWriter& writer, const void* record) const;
  /// The members alone, for an object that holds more than them.
  void WriteMembers(JsonWriter& writer, const void* record) const;
  bool Equal(const void* a, const void* b) const;
  void Copy(const void* from, void* to) const;

  void VisitReferences(void* record, ReferenceVisitor& visitor) const;
  bool HoldsReferences(std::vector<const TypeInfo*>& seen) const;

 private:
  const MemberInfo* Find(std::string_view name, std::size_t expected, const JsonReader& reader) const;

  std::string_view name_;
  std::vector<MemberInfo> members_;
  std::vector<std::string> writtenNames_;  ///< each as it stands in texts: "\"Level\":"
  mutable std::once_flag searched_;
  mutable std::vector<MemberInfo> withReferences_;
};

}  // namespace quillon
