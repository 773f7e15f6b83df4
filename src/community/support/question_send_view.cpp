#include "community/support/question_send_view.h"

#include <algorithm>

#include "community/support/customer_requests.h"
#include "community/support/question_view.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_view.h"
#include "data/player/user_data.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/data/pictures.h"
#include "engine/device/device.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"
#include "events/event_record.h"

using namespace engine;
using QuestionSort = QuestionDefine::QuestionSort;

REGISTER(QuestionSendView)

namespace {

constexpr std::size_t dateLength = 6;

// The thumbnail of a selected picture. A press removes it.
struct LoadTexture : Component {
  LOCAL_COMPONENT(LoadTexture, Component)

  std::string path;
  Ref<Sprite> texture;

  void OnClick() { destroy(object()); }
  OPERATIONS(OnClick)
  void onDestroyed() override { destroy(texture); }
};

bool isBetween(const std::string& digits, int least, int most) {
  const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
  if (digits.empty() || digits.size() > 2 || !std::ranges::all_of(digits, isDigit)) return false;
  return std::stoi(digits) >= least && std::stoi(digits) <= most;
}

void warn(const char* key) { PopupMessage::MSG_WARNING({}, Lang::MSG(key)); }

// Checks a field that the player leaves. Empty fields cause no warning.
void check(const TextInput& field, const char* (*objectionTo)(const std::string&)) {
  if (field.text().empty() || !field.object().activeInTree()) return;
  if (const char* const objection = objectionTo(field.text())) warn(objection);
}

std::vector<Ref<LoadTexture>> picturesIn(const SceneObject& panel) { return panel.getAllInChildren<LoadTexture>(); }

}  // namespace

void QuestionSendView::onCreated() {
  std::vector options{Lang::MSG("SELECT_SORT")};
  for (int sort = 0; sort <= int(QuestionSort::Etc); ++sort) options.push_back(Lang::MSG(nameOf(QuestionSort(sort))));
  Sort->setOptions(options);
  object().get<UIView>()->InitAction = [this](const std::string& purpose) { setPurpose(purpose); };
  Agree->changed.add([this](bool on) { Submit->setInteractable(on); });
}

void QuestionSendView::onEnabled() {
  Sort->setSelected(0);
  Nickname->setText(UserData::Instance()->Nickname);
  Model->setText(device().facts.model);
  OS->setText(device().facts.platform);
  for (const Ref<TextInput>& field : {Day, Hour, Minute, Subject, Contents}) field->setText("");
  Agree->setOn(false);
  Submit->setInteractable(false);
  AddPicture->object().setActive(device().hasGallery());
}

// Prepares the form. A review needs neither a category nor a time.
void QuestionSendView::setPurpose(const std::string& purpose) {
  isReview = purpose == QuestionView::review;
  About->setActive(!isReview);
  Title->setText(Lang::MSG(isReview ? "OPEN_EVENT_PUSH_REVIEW" : "QUESTION_WRITE"));
  Contents->setPlaceholder(Lang::MSG(isReview ? "QUESTION_REVIEW" : "QUESTION_CONTENTS"));
  if (!isReview) return;
  Sort->setSelected(int(QuestionSort::Suggest) + 1);
  Subject->setText(Lang::MSG("HERO_REVIEW"));
}

// ---- Time of the problem

const char* QuestionSendView::objectionToDate(const std::string& text) {
  if (text.size() != dateLength || !isBetween(text.substr(0, 2), 0, 99)) return "INPUT_FORMAT_ERROR";
  if (!isBetween(text.substr(2, 2), 1, 12)) return "INPUT_FORMAT_ERROR_MONTH";
  return isBetween(text.substr(4, 2), 1, 31) ? nullptr : "INPUT_FORMAT_ERROR_DAY";
}

const char* QuestionSendView::objectionToHour(const std::string& text) {
  return isBetween(text, 0, 24) ? nullptr : "INPUT_FORMAT_ERROR_HOUR";
}

const char* QuestionSendView::objectionToMinute(const std::string& text) {
  return isBetween(text, 0, 60) ? nullptr : "INPUT_FORMAT_ERROR_MINUTE";
}

void QuestionSendView::OnEndEditDate() { check(*Day, objectionToDate); }
void QuestionSendView::OnEndEditHour() { check(*Hour, objectionToHour); }
void QuestionSendView::OnEndEditMinute() { check(*Minute, objectionToMinute); }

bool QuestionSendView::needsTime() const {
  const auto sort = QuestionSort(Sort->selected() - 1);
  return sort != QuestionSort::Suggest && sort != QuestionSort::Etc;
}

std::string QuestionSendView::GetRunTimeString() const {
  const std::string& day = Day->text();
  return format("{0}-{1}-{2} {3:D2}:{4:D2}:00", day.substr(0, 2), day.substr(2, 2), day.substr(4, 2),
                std::stoi(Hour->text()), std::stoi(Minute->text()));
}

// ---- Sending

const char* QuestionSendView::objectionToForm() const {
  if (needsTime() &&
      (objectionToDate(Day->text()) || objectionToHour(Hour->text()) || objectionToMinute(Minute->text())))
    return "INPUT_FORMAT_ERROR_DATE";
  if (Subject->text().empty() || Contents->text().empty()) return "INPUT_TEXT";
  return Sort->selected() == 0 ? "SELECT_SORT_DESC" : nullptr;
}

void QuestionSendView::OnClickSubmit() {
  if (const char* const objection = objectionToForm()) return warn(objection);
  std::vector<std::string> images;
  for (const Ref<LoadTexture>& picture : picturesIn(*SelectImagePanel)) images.push_back(picture->path);
  CustomerWrite::Request(Subject->text(), Contents->text(), QuestionSort(Sort->selected() - 1), Model->text(),
                         OS->text(), needsTime() ? GetRunTimeString() : "", images,
                         whileAlive([this](const CustomerWrite& reply) {
                           if (!reply.IsSucceed()) return;
                           if (isReview) EventRecord::Instance()->reviewIsWritten();
                           sent();
                         }));
}

void QuestionSendView::sent() {
  Submit->setInteractable(false);  // prevents a second press while the form closes
  for (const Ref<LoadTexture>& picture : picturesIn(*SelectImagePanel)) destroy(picture->object());
  OnClickButton();
}

void QuestionSendView::OnClickButton() { QuestionView::of(*this).popView(); }

// ---- Pictures

void QuestionSendView::OnClickSelectImages() {
  device().pickImage(whileAlive([this](const std::string& path) { addImage(path); }));
}

void QuestionSendView::addImage(const std::string& path) {
  if (path.empty()) return;
  std::optional<Bitmap> bitmap = decodePicture(readFile(path).value_or(""), path);
  if (!bitmap) return warn("QUESTION_NO_PICTURE");
  const GameObject thumbnail = copy(SelectImagePrototype, SelectImagePanel);
  thumbnail->setActive(true);
  LoadTexture& picture = *thumbnail->get<LoadTexture>();
  picture.path = path;
  picture.texture = makeSprite("picked", std::move(*bitmap));
  thumbnail->get<Image>()->setSprite(picture.texture);
}
