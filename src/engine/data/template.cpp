#include "engine/data/template.h"

#include <algorithm>
#include <optional>
#include <unordered_set>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/data/json_value.h"
#include "engine/data/scene_file.h"
#include "engine/scene/binding.h"
#include "engine/scene/layers.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/world.h"

namespace engine {

REGISTER_ASSET(Template, "template")

namespace {

bool isClassName(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

// Parsed call of an operation, as in "NoticeBoard.OnClickNoticeText(2)".
struct Call {
  std::string type;  // empty if left out
  std::string operation;
  std::string argument;

  explicit Call(std::string_view text) {
    const std::size_t open = std::min(text.find('('), text.size());
    if (open < text.size()) argument = text.substr(open + 1, text.rfind(')') - open - 1);
    const std::string_view name = text.substr(0, open);
    const std::size_t dot = name.rfind('.');
    operation = name.substr(dot == name.npos ? 0 : dot + 1);
    if (dot != name.npos) type = name.substr(0, dot);
  }
};

Argument argumentFrom(std::string_view text) {
  if (text.empty()) return {};
  if (text == "true" || text == "false") return text == "true";
  if (const std::optional<int> whole = parseInt(text)) return *whole;
  if (const std::optional<float> number = parseFloat(text)) return *number;
  if (text.size() >= 2 && (text[0] == '\'' || text[0] == '"')) text = text.substr(1, text.size() - 2);
  return std::string(text);
}

// Returns the message of a JsonProblem. Other exceptions come from the JSON library, whose messages don't help authors
// of templates.
std::string reasonOf(const std::exception& problem) {
  return dynamic_cast<const JsonProblem*>(&problem) ? problem.what() : ": not what belongs here";
}

// Builds the objects of one file. References are resolved at the end, when all objects exist.
class Builder {
 public:
  Builder(const std::string& fileName, SceneObject& above) : file_(fileName), parent_(above) {}

  Ref<SceneObject> build(const JsonValue& block) {
    top_ = &object(block, parent_);
    finish();
    return top_;
  }
  void buildScene(const JsonValue& block) {
    top_ = &parent_;
    children(block.value("children", JsonValue::array()), parent_);
    finish();
  }

 private:
  // A field to be resolved at the end: a reference, a list of references, or the operation that a control calls.
  struct Link {
    Component* owner;
    const Type* type;
    void* field;
    std::string text;
  };

  void complain(const std::string& text) { log(LogLevel::Warning, text, file_); }

  SceneObject& object(const JsonValue& block, SceneObject& above) {
    std::string name = block.value("name", "");
    SceneObject* made = name.empty() ? nullptr : childFromUse(above, name);
    if (!made) {
      if (const std::string base = block.value("use", ""); !base.empty()) made = copyOf(base, above);
      if (!made) made = &Lifecycle::attach(std::make_unique<SceneObject>("Object"), above);
      if (!name.empty()) made->name = std::move(name);
    }
    for (const auto& [key, value] : block.items()) {
      try {
        if (isClassName(key))
          components(*made, key, value);
        else
          property(*made, key, value);
      } catch (const std::exception& problem) {
        complain(made->path() + "." + key + reasonOf(problem));
      }
    }
    return *made;
  }

  // Returns the child of that name if it came with the template of `use`. Then the block changes it instead of adding
  // another child.
  SceneObject* childFromUse(SceneObject& above, const std::string& name) {
    for (const auto& child : above.children())
      if (child->name == name && copied_.contains(child.get())) return child.get();
    return nullptr;
  }

  SceneObject* copyOf(const std::string& path, SceneObject& above) {
    const Ref<SceneObject> base = findTemplate(path);
    if (!base) {
      complain("there is no template " + path);
      return nullptr;
    }
    SceneObject& made = Lifecycle::attach(Lifecycle::clone(*base), above);
    made.name = base->name;
    made.visit(SceneObject::Search::All, [this](const SceneObject& o) {
      copied_.insert(&o);
      for (const auto& component : o.components()) wiredBefore_.push_back(component.get());
      return false;
    });
    return &made;
  }

  void children(const JsonValue& blocks, SceneObject& above) {
    if (!blocks.is_array()) throw JsonProblem(": not a list");
    for (const JsonValue& block : blocks) {
      if (block.is_object())
        object(block, above);
      else
        complain(above.path() + ": a child that is no object");
    }
  }

  void property(SceneObject& made, const std::string& key, const JsonValue& value) {
    if (key == "name" || key == "use") return;
    if (key == "active")
      made.setActive(value.get<bool>());
    else if (key == "tag")
      made.tag = value.get<std::string>();
    else if (key == "layer")
      made.setLayerOfTree(layer(value));
    else if (key == "position")
      made.setLocalPosition(vector(value));
    else if (key == "rotation")
      made.setLocalRotation(fromEuler(vector(value)));
    else if (key == "scale")
      made.setLocalScale(value.is_number() ? Vec3(value.get<float>()) : vector(value));
    else if (key == "children")
      children(value, made);
    else
      throw JsonProblem(": objects have no such thing");
  }

  static int layer(const JsonValue& value) {
    if (value.is_number()) return value.get<int>();
    const int number = layerNamed(value.get<std::string>());
    if (number < 0) throw JsonProblem(": there is no layer " + value.get<std::string>());
    return number;
  }

  static Vec3 vector(const JsonValue& value) {
    Vec3 read(0);
    readValue(value, typeOf<Vec3>(), &read);
    return read;
  }

  // Adds or changes a component. A list of blocks adds several of the same class.
  void components(SceneObject& made, const std::string& className, const JsonValue& blocks) {
    const ClassInfo* const type = findClass(className);
    if (!type || !type->make) throw JsonProblem(": there is no component class of that name");
    if (blocks.is_array()) {
      for (const JsonValue& block : blocks) fields(Lifecycle::add(made, *type), block);
      return;
    }
    Component* const there = made.get(*type);
    fields(there ? *there : Lifecycle::add(made, *type), blocks);
  }

  void fields(Component& component, const JsonValue& block) {
    if (!block.is_object()) throw JsonProblem(": not an object");
    for (const auto& [key, value] : block.items()) {
      const Field* const field = component.info().field(key);
      const std::string place = component.object().path() + "." + component.info().name + "." + key;
      if (key == "enabled" && !field) {
        component.setEnabled(value.get<bool>());
      } else if (!field) {
        complain(place + ": there is no such field");
      } else {
        set_.push_back(field->at(component.self()));
        try {
          readValue(value, field->type(), field->at(component.self()),
                    [&](const JsonValue& from, const Type& type, void* into) {
                      return keepLink(component, from, type, into);
                    });
        } catch (const std::exception& problem) {
          complain(place + reasonOf(problem));
        }
      }
    }
  }

  // Keeps a link to be resolved at the end, or reads an enumeration. Returns false for other values, which
  // readValue reads itself.
  bool keepLink(Component& owner, const JsonValue& from, const Type& type, void* field) {
    if (type.kind == Kind::Enum) return readNamed(from, type, field), true;
    if (!from.is_string()) return type.kind == Kind::Reference;
    const std::string text = from.get<std::string>();
    const bool binding = &type == &typeOf<Binding>();
    if (&type == &typeOf<Bindings>()) {
      Bindings& list = *static_cast<Bindings*>(field);
      list.assign(1, {});
      links_.push_back({&owner, &typeOf<Binding>(), &list.front(), text});
    } else if (binding || type.kind == Kind::Reference || (type.kind == Kind::List && text.ends_with("/*"))) {
      links_.push_back({&owner, &type, field, text});
    } else {
      return false;
    }
    return true;
  }

  // Reads an enumeration. Numbers without a name are errors, because drawing code uses the value as an index.
  static void readNamed(const JsonValue& from, const Type& type, void* value) {
    const std::int64_t before = detail::readInteger(value, type);
    readValue(from, type, value);
    if (std::ranges::count(type.names(), detail::readInteger(value, type), &EnumName::value) > 0) return;
    detail::writeInteger(value, type, before, false);
    throw JsonProblem(": no value has the number " + from.dump());
  }

  void finish() {
    for (const Link& link : links_) {
      if (link.type == &typeOf<Binding>())
        bind(link);
      else if (link.type->kind == Kind::List)
        referAll(link);
      else
        refer(link);
    }
    wireByName();
  }

  void refer(const Link& link) {
    if (const AssetKind* const kind = assetKind(*link.type->refersTo)) {
      const Ref<Object> asset = findAsset(link.text, *kind);
      if (asset)
        link.type->refer(link.field, asset.get());
      else
        complain(link.owner->object().path() + ": there is no " + kind->name + " " + link.text);
      return;
    }
    SceneObject* const found = locate(link.owner->object(), link.text);
    if (!found || !setReference(*link.type, link.field, *found))
      complain(link.owner->object().path() + "." + link.owner->info().name + ": nothing fitting at " + link.text);
  }

  void referAll(const Link& link) {
    SceneObject* const list = locate(link.owner->object(), std::string_view(link.text).substr(0, link.text.size() - 2));
    const Type& element = link.type->element();
    if (!list || element.kind != Kind::Reference)
      return complain(link.owner->object().path() + ": no list at " + link.text);
    link.type->resize(link.field, list->children().size());
    const std::size_t room = link.type->count(link.field);  // an array can't be resized
    std::size_t fitting = 0;
    for (const auto& child : list->children())
      if (fitting < room && setReference(element, link.type->item(link.field, fitting), *child)) ++fitting;
    link.type->resize(link.field, fitting);
  }

  SceneObject* locate(SceneObject& from, std::string_view path) const {
    if (path == ".") return &from;
    if (path.starts_with("../")) {
      const Ref<SceneObject> above = from.parent();
      return above ? locate(*above, path.substr(3)) : nullptr;
    }
    if (const Ref<SceneObject> below = from.find(path)) return below.get();
    if (const Ref<SceneObject> below = top_->find(path)) return below.get();
    return top_->findByName(path).get();
  }

  // Refers to the object, one of its components, or a component below it, whichever fits the type first.
  static bool setReference(const Type& type, void* field, SceneObject& found) {
    if (type.refer(field, &found)) return true;
    return found.visit(SceneObject::Search::All, [&](const SceneObject& o) {
      return std::any_of(o.components().begin(), o.components().end(),
                         [&](const auto& component) { return type.refer(field, component.get()); });
    });
  }

  void bind(const Link& link) {
    const Call call(link.text);
    const auto offers = [&call](const SceneObject& o) -> Component* {
      for (const auto& c : o.components())
        if (c->info().operation(call.operation) && (call.type.empty() || isCalled(*c, call.type))) return c.get();
      return nullptr;
    };
    Component* target = nullptr;
    for (SceneObject* o = &link.owner->object(); o && !target; o = o->parent().get()) target = offers(*o);
    if (!target) top_->visit(SceneObject::Search::All, [&](const SceneObject& o) { return (target = offers(o)); });
    if (!target) return complain(link.owner->object().path() + ": nothing here has an operation " + link.text);
    *static_cast<Binding*>(link.field) = {target, call.operation, argumentFrom(call.argument)};
  }

  static bool isCalled(const Component& component, const std::string& name) {
    const ClassInfo* const type = findClass(name);
    return type && component.info().derivesFrom(*type);
  }

  // References that the file doesn't mention are set to the object with the field's name.
  void wireByName() {
    std::ranges::sort(wiredBefore_);
    std::ranges::sort(set_);
    std::string missing;
    top_->visit(SceneObject::Search::All, [&](const SceneObject& o) {
      for (const auto& component : o.components()) {
        if (std::ranges::binary_search(wiredBefore_, component.get())) continue;
        for (const Field& field : component->info().fields())
          if (!wired(*component, field)) missing += " " + component->info().name + "." + std::string(field.name);
      }
      return false;
    });
    if (!missing.empty()) complain("nothing found for" + missing);
  }

  bool wired(Component& component, const Field& field) const {
    const Type& type = field.type();
    void* const value = field.at(component.self());
    if (type.kind != Kind::Reference || assetKind(*type.refersTo) || type.target(value)) return true;
    // Set by the file, to null or with an error that was logged.
    if (std::ranges::binary_search(set_, value)) return true;
    const auto named = [&](SceneObject& within) {
      return within.visit(SceneObject::Search::All, [&](const SceneObject& o) {
        return sameIgnoringCase(o.name, field.name) && setReference(type, value, const_cast<SceneObject&>(o));
      });
    };
    return named(component.object()) || named(*top_);
  }

  const std::string& file_;
  SceneObject& parent_;
  SceneObject* top_ = nullptr;
  std::unordered_set<const SceneObject*> copied_;
  // Components from templates of `use`, which resolved their references already; null ones stay null.
  std::vector<const Component*> wiredBefore_;
  std::vector<Link> links_;  // to be resolved by finish()
  std::vector<void*> set_;   // addresses of fields that the file mentions
};

}  // namespace

Ref<SceneObject> buildObjects(std::string_view json, const std::string& name, SceneObject& parent) {
  try {
    return Builder(name, parent).build(parseJson(json));
  } catch (const std::exception& problem) {
    log(LogLevel::Error, problem.what(), name);
    return {};
  }
}

std::unique_ptr<Template> Template::read(std::string_view bytes, const std::string& path) {
  auto made = std::make_unique<Template>();
  made->object = buildObjects(bytes, path, *templateRoot());
  return made->object ? std::move(made) : nullptr;
}

Template::~Template() { destroy(object); }

bool buildScene(const std::string& name, const Ref<SceneObject>& root) {
  const std::optional<SceneFile> file = findSceneFile(name);
  if (file) Builder(file->name, *root).buildScene(parseJson(file->text));
  return file.has_value();
}

Ref<SceneObject> findTemplate(std::string_view path) {
  const Ref<Template> found = findAsset<Template>(path);
  return found ? found->object : nullptr;
}

}  // namespace engine
