/*
 * Reads, writes, compares and copies records through a table that gives each member a name, an
 * offset and a type, so the code here needs no knowledge of the record's class. The constructor
 * fills the table, and the other methods then pass each member's address on to its type, which may
 * lead back here for a nested record.
 */
#include "engine/core/types/RecordInfo.h"

#include <stdexcept>

#include "engine/core/Text.h"

namespace quillon {

RecordInfo::RecordInfo(std::string_view name, void (*addMembers)(RecordInfo&)) : name_(name) { addMembers(*this); }

void RecordInfo::Add(std::string_view name, std::size_t offset, const TypeInfo& type) {
  if (Find(name)) throw std::logic_error(JoinText(name_, " lists two members as ", name));
  members_.push_back({name, offset, &type});
  // Goes in at the same index as the member, since WriteMembers takes both by one index.
  JsonWriter(writtenNames_.emplace_back()).Name(name);
}

const MemberInfo* RecordInfo::Find(std::string_view name) const {
  for (const MemberInfo& member : members_) {
    if (member.Name == name) return &member;
  }
  return nullptr;
}

/// Members mostly come in their own order, so the expected one is tried first.
const MemberInfo* RecordInfo::Find(std::string_view name, std::size_t expected, const JsonReader& reader) const {
  if (expected < members_.size() && members_[expected].Name == name) return &members_[expected];
  if (const MemberInfo* member = Find(name)) return member;
  // Only a remote text may differ in case, and only once no exact match was found.
  if (!reader.IsRemote()) return nullptr;
  for (const MemberInfo& member : members_) {
    if (EqualIgnoringCase(member.Name, name)) return &member;
  }
  return nullptr;
}

bool RecordInfo::Read(JsonReader& reader, JsonNode json, void* record, std::string_view passOver) const {
  if (json.Kind() != JsonKind::Object) return reader.Expected("an object", json);
  JsonReader::Step step(reader);
  step.Record = name_;
  std::size_t expected = 0;
  for (auto [name, value] : json.Members()) {
    step.Name = name;
    if (const MemberInfo* member = Find(name, expected, reader)) {
      // The answer isn't used: a value that doesn't fit leaves its member alone, and the others
      // are still read.
      member->Type->Read(reader, value, member->In(record));
      // After member 2 comes 3; one past the last is fine, as Find checks the bound.
      expected = member - members_.data() + 1;
    } else if (reader.IsByHand() && name != passOver) {
      reader.Report(JoinText(name_, " has no such member"));
    }
  }
  return true;
}

void RecordInfo::Write(JsonWriter& writer, const void* record) const {
  writer.BeginObject();
  WriteMembers(writer, record);
  writer.EndObject();
}

void RecordInfo::WriteMembers(JsonWriter& writer, const void* record) const {
  for (std::size_t i = 0; i < members_.size(); i++) {
    const void* value = members_[i].In(record);
    if (writer.Nulls() == JsonNulls::LeftOut && members_[i].Type->IsNull(value)) continue;
    writer.Raw(writtenNames_[i]);
    members_[i].Type->Write(writer, value);
  }
}

bool RecordInfo::Equal(const void* a, const void* b) const {
  for (const MemberInfo& member : members_) {
    if (!member.Type->Equal(member.In(a), member.In(b))) return false;
  }
  return true;
}

void RecordInfo::Copy(const void* from, void* to) const {
  for (const MemberInfo& member : members_) member.Type->Copy(member.In(from), member.In(to));
}

void RecordInfo::VisitReferences(void* record, ReferenceVisitor& visitor) const {
  std::call_once(searched_, [this] {
    for (const MemberInfo& member : members_) {
      // Each member needs a fresh list: with a common one, the second of two members of one record
      // type would count as seen and be missed.
      std::vector<const TypeInfo*> seen;
      if (member.Type->HoldsReferences(seen)) withReferences_.push_back(member);
    }
  });
  for (const MemberInfo& member : withReferences_) member.Type->VisitReferences(member.In(record), visitor);
}

bool RecordInfo::HoldsReferences(std::vector<const TypeInfo*>& seen) const {
  for (const MemberInfo& member : members_) {
    // One yes settles it here, so the members can share the list.
    if (member.Type->HoldsReferences(seen)) return true;
  }
  return false;
}

}  // namespace quillon
