/*
 * Carries values between JSON and C++ objects that a Type describes at run time. ReadJson picks a
 * Reader method by kind, and structs, lists, maps and optionals come back to ReadJson for what
 * they hold; WriteJson recurses the same way in the other direction. A bad value does not stop the
 * reading: it is noted in the JsonSource, together with the path that Inside lengthens and
 * shortens on the way. Text passes a check of its depth before it is parsed. Remote texts are
 * first turned into JSON and then read into a spare value.
 */
#include "engine/reflect/json.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/log.h"
#include "engine/platform/files.h"
#include "engine/scene/node.h"

using nlohmann::json;

// Gives "a.json: size.x: expected a number, found true". Without strict the text came from
// outside, so it goes through Printable first.
void JsonSource::Problem(const std::string& text) {
  const std::string problem = (path.empty() ? "" : path + ": ") + text;
  problems.push_back(file + ": " + (strict ? problem : Printable(problem)));
}
void JsonSource::ThrowProblems() const {
  if (problems.empty()) return;
  std::string all;
  for (const auto& problem : problems) all += (all.empty() ? "" : "\n") + problem;
  throw std::runtime_error(all);
}

namespace {
// One step down the path that messages show.
class Inside {
 public:
  // From "items" the step "[2]" leads to "items[2]", and "name" from there to "items[2].name". The
  // destructor cuts back to the old length, so these objects must end in the reverse order of
  // their making, as scopes do.
  Inside(JsonSource& source, const std::string& step) : path_(source.path), length_(source.path.size()) {
    path_ += (path_.empty() || step.starts_with('[') ? "" : ".") + step;
  }
  ~Inside() { path_.resize(length_); }
  Inside(const Inside&) = delete;
  Inside& operator=(const Inside&) = delete;

 private:
  std::string& path_;
  std::size_t length_;
};

// At most 40 bytes: 37 and three dots. The replace handler keeps dump from throwing on broken
// UTF-8 while a message is being built.
std::string Shown(const json& j) {
  auto text = j.dump(-1, ' ', false, json::error_handler_t::replace);
  return text.size() > 40 ? text.substr(0, 37) + "..." : text;
}

// Is shown the fields one after another. known_ collects their names, and its size is also the
// position of the next field when the struct is written as a list: in [3, 4] the second field
// takes 4.
class FieldReader : public FieldVisitor {
 public:
  FieldReader(const json& from, JsonSource& source) : from_(from), source_(source) {}

  void On(const char* name, void* field, const Type& type, const Marks& marks) override {
    const auto index = known_.size();
    known_.emplace_back(name);
    if (from_.is_array()) {
      if (index < from_.size()) ReadJson(from_[index], field, type, source_, marks);
    } else if (const auto found = from_.find(name); found != from_.end()) {
      const Inside inside(source_, name);
      // A missing field is a problem only for references and assets that are still empty; other
      // kinds silently keep their value.
      ReadJson(*found, field, type, source_, marks);
    } else if (source_.strict && !marks.optional && IsMissing(field, type)) {
      source_.Problem(std::string(name) + " is missing");
    }
  }

  // Call it after the visit, since known_ is filled by then. A list must have exactly as many
  // values as there are fields.
  void CheckNames(const Type& type) {
    if (from_.is_array()) {
      if (from_.size() != known_.size()) source_.Problem(fmt::format("expected {} values", known_.size()));
      return;
    }
    for (const auto& [key, value] : from_.items()) {
      if (std::ranges::find(known_, key) != known_.end()) continue;
      std::string all;
      for (const auto& name : known_) all += " " + name;
      source_.Problem(std::string(type.name) + " has no field \"" + key + "\"; it has:" + all);
    }
  }

 private:
  bool IsMissing(void* field, const Type& type) const {
    // Without a root no path could be followed, so an empty reference is not held against the
    // data.
    if (type.kind == Kind::Reference) return source_.root && type.referred(field) == ObjectId{};
    return type.kind == Kind::Asset && type.path(field).empty();
  }
  const json& from_;
  JsonSource& source_;
  std::vector<std::string> known_;
};

// An empty oneOf allows every number. Allowed texts are passed over, because their number is 0 and
// would otherwise let a 0 through.
bool IsWithin(double value, const Marks& marks, JsonSource& source) {
  const bool listed = marks.oneOf.size() == 0 || std::ranges::any_of(marks.oneOf, [&](const Allowed& a) {
                        return a.text.empty() && a.number == value;
                      });
  if (value >= marks.min && value <= marks.max && listed) return true;
  source.Problem(fmt::format("{} {}", value, listed ? "is out of range" : "is not one of the allowed values"));
  return false;
}

// Reads one value; the members are the same for every kind.
struct Reader {
  const json& j;
  void* value;
  const Type& type;
  JsonSource& source;
  const Marks& marks;

  void Wrong(const std::string& expected) const { source.Problem("expected " + expected + ", found " + Shown(j)); }

  void Bool() const {
    if (!j.is_boolean()) return Wrong("true or false");
    *static_cast<bool*>(value) = j.get<bool>();
  }
  void Real() const {
    if (!j.is_number()) return Wrong("a number");
    // IsWithin reports its own problem; Wrong is left for a number that the marks allow but the
    // field's type can't hold.
    if (IsWithin(j.get<double>(), marks, source) && !type.setReal(value, j.get<double>())) Wrong("a smaller number");
  }
  void Integer() const {
    if (!j.is_number_integer()) return Wrong("a whole number");
    if (!IsWithin(j.get<double>(), marks, source)) return;
    // Numbers above INT64_MAX must be caught before get, which would turn 18446744073709551615
    // into -1.
    const bool tooBig = j.is_number_unsigned() && j.get<std::uint64_t>() > std::uint64_t{INT64_MAX};
    if (tooBig || !type.setInteger(value, j.get<std::int64_t>())) Wrong("a smaller number");
  }
  // Takes a name or a number that has one. For flags a sum of members counts too, as Name can
  // spell it: 3 passes where 1 and 2 are members.
  void Enum() const {
    const auto& table = *type.table();
    if (j.is_string()) {
      if (const auto named = table.Value(j.get_ref<const std::string&>())) {
        type.setInteger(value, *named);
        return;
      }
    } else if (j.is_number_integer() && !table.Name(j.get<std::int64_t>()).empty()) {
      type.setInteger(value, j.get<std::int64_t>());
      return;
    }
    Wrong("a name of " + std::string(table.name));
  }
  void Text() const {
    if (!j.is_string()) return Wrong("a text");
    const auto& text = j.get_ref<const std::string&>();
    if (marks.oneOf.size() && std::ranges::none_of(marks.oneOf, [&](const Allowed& a) { return a.text == text; }))
      return Wrong("one of the allowed texts");
    *static_cast<std::string*>(value) = text;
  }
  void Struct() const {
    if (j.is_string() && type.fromText) {
      try {
        type.fromText(value, j.get_ref<const std::string&>());
      } catch (const std::exception& e) {
        source.Problem(e.what());
      }
      return;
    }
    if (!j.is_object() && !j.is_array()) return Wrong(std::string("an object ") + type.name);
    // Must come before the FieldReader, which would hand the first element of [1, 2, 3] to the
    // list field instead of the whole list.
    if (j.is_array() && IsOneList()) return;
    FieldReader reader(j, source);
    type.visit(value, reader);
    if (source.strict) reader.CheckNames(type);
    Check();
  }
  // A struct that is nothing but a list, such as a curve, is written as that list.
  bool IsOneList() const {
    struct Fields : FieldVisitor {
      int count = 0;
      void* last = nullptr;
      const Type* lastType = nullptr;
      void On(const char*, void* field, const Type& t, const Marks&) override {
        ++count;
        last = field;
        lastType = &t;
      }
    } fields;
    type.visit(value, fields);
    // The count is asked first: a struct without fields leaves lastType null.
    if (fields.count != 1 || fields.lastType->kind != Kind::List) return false;
    ReadJson(j, fields.last, *fields.lastType, source);
    Check();
    return true;
  }
  void Check() const {
    // afterRead comes first, so that problem judges the value in its final state.
    if (type.afterRead) type.afterRead(value);
    if (const auto problem = type.problem ? type.problem(value) : ""; !problem.empty()) source.Problem(problem);
  }
  void Optional() const {
    // Cleared first, so null leaves it empty. The marks go on to the content: min and max hold for
    // the number inside.
    type.clear(value);
    if (!j.is_null()) ReadJson(j, type.add(value, {}), *type.element(), source, marks);
  }
  void List() const {
    if (j.is_string() && type.element()->kind == Kind::Asset) return AllOfFolder();
    if (!j.is_array()) return Wrong("a list");
    type.clear(value);
    for (std::size_t i = 0; i < j.size(); ++i) {
      const Inside inside(source, fmt::format("[{}]", i));
      // Each element is read before the next is added, so the pointer from add need not outlast
      // the growth of the list. The marks apply to each element.
      ReadJson(j[i], type.add(value, {}), *type.element(), source, marks);
    }
  }
  // Comes back to List with an array in place of the text, so it can't go round twice. A folder
  // without assets is a problem, and the old list stays.
  void AllOfFolder() const {
    const json paths = Files::ListAssets(j.get_ref<const std::string&>());
    if (paths.empty()) return Wrong("a list, or a folder with assets");
    ReadJson(paths, value, type, source, marks);
  }
  void Map() const {
    if (!j.is_object()) return Wrong("an object");
    type.clear(value);
    for (const auto& [key, item] : j.items()) {
      const Inside inside(source, key);
      // add gives null for a text that is no key of the map. The path already ends in that key, so
      // the message need not name it.
      if (void* element = type.add(value, key)) {
        ReadJson(item, element, *type.element(), source, marks);
      } else {
        source.Problem("not a key of this map");
      }
    }
  }
  void Reference() const {
    if (j.is_null()) {
      type.refer(value, nullptr);
      return;
    }
    // Paths start at source.root; without one, null is the one thing a reference can read.
    if (!j.is_string() || !source.root) return Wrong("a path to a node");
    Node* node = source.root->Find(j.get_ref<const std::string&>());
    if (!node) return source.Problem("no node at " + Shown(j));
    if (!type.refer(value, node)) source.Problem("the node at " + Shown(j) + " has no such component");
  }
  void Asset() const {
    if (!j.is_string()) return Wrong("a path to an asset");
    // A failed load becomes a problem like the others, and the rest of the data is still read.
    try {
      type.load(value, j.get<std::string>());
    } catch (const std::exception& e) {
      source.Problem(e.what());
    }
  }
};
}  // namespace

void ReadJson(const json& j, void* value, const Type& type, JsonSource& source, const Marks& marks) {
  const Reader reader{j, value, type, source, marks};
  // Having no default, the switch lets the compiler warn when a new Kind is not handled.
  switch (type.kind) {
    case Kind::Bool:
      return reader.Bool();
    case Kind::Real:
      return reader.Real();
    case Kind::Integer:
      return reader.Integer();
    case Kind::Enum:
      return reader.Enum();
    case Kind::Text:
      return reader.Text();
    case Kind::Struct:
      return reader.Struct();
    case Kind::Optional:
      return reader.Optional();
    case Kind::List:
      return reader.List();
    case Kind::Map:
      return reader.Map();
    case Kind::Reference:
      return reader.Reference();
    case Kind::Asset:
      return reader.Asset();
  }
}

// The ordered JSON keeps the fields in the order they are visited. Enumerations are written as
// numbers, which Reader::Enum takes back if they have a name.
nlohmann::ordered_json WriteJson(const void* constValue, const Type& type) {
  using Json = nlohmann::ordered_json;
  void* value = const_cast<void*>(constValue);  // the visitors do not change what they are shown here
  switch (type.kind) {
    case Kind::Bool:
      return *static_cast<bool*>(value);
    case Kind::Real:
      return type.getReal(value);
    case Kind::Integer:
    case Kind::Enum:
      return type.getInteger(value);
    case Kind::Text:
      return *static_cast<std::string*>(value);
    case Kind::Asset:
      return type.path(value);
    case Kind::Reference:
      // The path of the node is not written; read back, null refers to nothing.
      return nullptr;
    case Kind::Struct: {
      if (type.toText) return type.toText(value);
      struct Writer : FieldVisitor {
        Json out = Json::object();
        void On(const char* name, void* field, const Type& t, const Marks&) override {
          out[name] = WriteJson(field, t);
        }
      } writer;
      type.visit(value, writer);
      return writer.out;
    }
    case Kind::List:
    case Kind::Map:
    case Kind::Optional:
      break;
  }
  // The callback captures nothing and gets its state through the context pointer. An optional
  // starts as null and stays so when each shows no element.
  struct Out {
    Json json;
    const Type& type;
  } out{type.kind == Kind::List ? Json::array() : type.kind == Kind::Map ? Json::object() : Json(), type};
  type.each(value, &out, [](void* context, std::string_view key, void* element) {
    auto& o = *static_cast<Out*>(context);
    auto item = WriteJson(element, *o.type.element());
    if (o.type.kind == Kind::List) {
      o.json.push_back(std::move(item));
    } else if (o.type.kind == Kind::Map) {
      o.json[std::string(key)] = std::move(item);
    } else {
      o.json = std::move(item);
    }
  });
  // A member of a local is not moved by itself on return, so without std::move the whole tree
  // would be copied.
  return std::move(out.json);
}

namespace {
// Looks at the brackets only. It may misread what is no JSON, but not before the place where the parser stops.
bool IsNestedTooDeeply(std::string_view text) {
  // The hundredth open bracket still passes, the next one is refused.
  constexpr int kMostLevels = 100;
  int levels = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    switch (text[i]) {
      case '"':
        // Brackets within a text don't count. A backslash skips the character after it, so \" does
        // not end the text.
        for (++i; i < text.size() && text[i] != '"'; ++i)
          if (text[i] == '\\') ++i;
        break;
      case '/': {  // a comment
        const bool isLong = text.substr(i).starts_with("/*");
        const auto end = isLong ? text.find("*/", i + 2) : text.find_first_of(std::string_view("\r\n\0", 3), i);
        // The comment runs to the end of the text, so no bracket can follow.
        if (end == text.npos) return false;
        i = isLong ? end + 1 : end;
        break;
      }
      case '[':
      case '{':
        if (++levels > kMostLevels) return true;
        break;
      case ']':
      case '}':
        --levels;
        break;
      default:
        break;
    }
  }
  return false;
}
}  // namespace

template <class Json>
Json ParseJson(const std::string& text) {
  if (IsNestedTooDeeply(text)) throw std::runtime_error("it is nested too deeply");
  try {
    // The last two arguments ask for exceptions and let comments pass.
    return Json::parse(text, nullptr, true, true);
  } catch (const typename Json::parse_error& e) {
    const auto before = std::string_view(text).substr(0, std::max<std::size_t>(e.byte, 1) - 1);
    throw std::runtime_error(fmt::format("line {}: {}", 1 + std::ranges::count(before, '\n'), Printable(e.what())));
  } catch (const typename Json::exception& e) {  // a number that is too large; the text quotes all its digits
    throw std::runtime_error(Printable(e.what()));
  }
}
template <class Json>
Json TryParseJson(const std::string& text) {
  try {
    return ParseJson<Json>(text);
  } catch (const std::exception&) {
    // Not the same as null, which is a valid text: ask is_discarded().
    return Json::value_t::discarded;
  }
}
// The bodies of these templates are in this file alone, so each JSON type that others use needs
// its two lines here.
template json ParseJson(const std::string&);
template json TryParseJson(const std::string&);
template nlohmann::ordered_json ParseJson(const std::string&);
template nlohmann::ordered_json TryParseJson(const std::string&);

json ParseJson(const std::string& text, JsonSource& source) {
  try {
    return ParseJson(text);
  } catch (const std::exception& e) {
    source.Problem(e.what());
    // "null" gives the same result without a problem, so tell them apart by the number of
    // problems, as ReadText does.
    return nullptr;
  }
}
std::string JsonText(const void* value, const Type& type) {
  return WriteJson(value, type).dump(-1, ' ', false, json::error_handler_t::replace);
}
void ReadText(const std::string& text, void* value, const Type& type, JsonSource& source) {
  // The source may bring problems from earlier reads, so only new ones count. Reading the null of
  // a failed parse would empty an optional or a reference.
  const auto before = source.problems.size();
  const auto j = ParseJson(text, source);
  if (source.problems.size() == before) ReadJson(j, value, type, source);
}

namespace {
// What a field of that kind makes of a text; anything else stays a text, to be refused.
json MeaningOf(std::string text, Kind kind) {
  // Comes first, so that the text "12" stays a text and does not become a number.
  if (kind == Kind::Text) return text;
  if (kind == Kind::Integer || kind == Kind::Enum) {
    // JSON knows no leading plus, so "+7" has to be understood before the parser sees it.
    if (const auto number = WrittenNumber<std::int64_t>(text)) return *number;
  }
  if (kind == Kind::Real) {
    if (const auto number = RemoteNumber(text)) return *number;
  }
  // "True" becomes "true", which the parser knows. tolower is undefined for negative values, hence
  // the unsigned char.
  if (kind == Kind::Bool) std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
  auto meaning = TryParseJson(text);
  // The name of an enumeration's member is no JSON either; it stays a text, and Reader::Enum looks
  // it up.
  return meaning.is_discarded() ? json(std::move(text)) : meaning;
}
}  // namespace

std::optional<double> RemoteNumber(std::string text) {
  // A comma is taken as the decimal point, not as a separator of thousands: "1,5" is 1.5, and
  // "1,000" becomes "1.000".
  std::ranges::replace(text, ',', '.');
  const auto number = WrittenNumber<double>(text);
  return number && std::isfinite(*number) ? number : std::nullopt;
}

void EachRemoteField(void* object, const Type& type, const std::function<void(const RemoteField&)>& each) {
  struct Remote : FieldVisitor {
    const char* owner;
    const std::function<void(const RemoteField&)>& each;
    Remote(const char* o, const std::function<void(const RemoteField&)>& e) : owner(o), each(e) {}
    void On(const char* name, void* field, const Type& t, const Marks& marks) override {
      // A marked struct is handed over whole, and its own fields are not searched. An unmarked one
      // is entered, with itself as the owner; lists, maps and optionals are not.
      if (marks.remote) return each({name, owner, field, t, marks});
      if (t.kind == Kind::Struct) EachRemoteField(field, t, each);
    }
  } remote(type.name, each);
  type.visit(object, remote);
}
void ReadRemote(const std::string& text, const RemoteField& field, JsonSource& source) {
  // The path begins with the remote key, so the field must have one, as those from EachRemoteField
  // do.
  const Inside inside(source, field.marks.remote);
  const auto before = source.problems.size();
  // Read into a spare value and assigned only if nothing was wrong: from "[3, true]" for two
  // numbers, the 3 would otherwise stay in the field. Fields that an object leaves out come from
  // the spare value, not from the present one.
  const auto value = field.type.make();
  ReadJson(MeaningOf(text, field.type.kind), value.get(), field.type, source, field.marks);
  if (source.problems.size() == before) field.type.assign(field.value, value.get());
}
