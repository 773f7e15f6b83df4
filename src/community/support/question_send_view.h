// The form for a new inquiry, or for a review of the game.
#pragma once

#include <string>

#include "core/base/game_object.h"

class QuestionSendView : public engine::Component {
  COMPONENT(QuestionSendView, engine::Component)

  // These return the key of a warning; nullptr if the text is valid. A date has the form YYMMDD; days up to 31 are
  // accepted in every month.
  static const char* objectionToDate(const std::string& text);
  static const char* objectionToHour(const std::string& text);
  static const char* objectionToMinute(const std::string& text);

  void OnEndEditDate();
  void OnEndEditHour();
  void OnEndEditMinute();
  void OnClickSubmit();
  void OnClickSelectImages();
  void OnClickButton();  // goes back
  OPERATIONS(OnEndEditDate, OnEndEditHour, OnEndEditMinute, OnClickSubmit, OnClickSelectImages, OnClickButton)

  engine::Ref<engine::Dropdown> Sort;
  engine::Ref<engine::Text> Title, Nickname, Model, OS;
  engine::Ref<engine::TextInput> Day, Hour, Minute, Subject, Contents;
  engine::Ref<engine::Toggle> Agree;
  engine::Ref<engine::Button> Submit, AddPicture;
  GameObject About, SelectImagePanel, SelectImagePrototype;
  FIELDS(Sort, Title, Nickname, Model, OS, (Day, "Date"), Hour, Minute, Subject, Contents, Agree, Submit, About,
         SelectImagePanel, SelectImagePrototype, AddPicture)

  void onCreated() override;
  void onEnabled() override;

 private:
  void setPurpose(const std::string& purpose);
  bool needsTime() const;
  const char* objectionToForm() const;
  std::string GetRunTimeString() const;
  void addImage(const std::string& path);
  void sent();

  bool isReview = false;
};
