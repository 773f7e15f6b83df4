// Shows one entry of the FAQ, or one inquiry with its answers.
#pragma once

#include <string>

#include "community/support/question_view.h"

struct CustomerContent;

class QuestionDetailView : public engine::Component {
  COMPONENT(QuestionDetailView, engine::Component)

  struct InitData {
    QuestionView::SubView view = QuestionView::SubView::FAQ;  // the view that opened this one
    int seq = 0;                                              // id of the entry, or seq of the inquiry
    FIELDS(view, seq)
  };
  static std::string BuildInitData(QuestionView::SubView view, int seq);

  void OnClickButton() { QuestionView::of(*this).popView(); }
  OPERATIONS(OnClickButton)

  engine::Ref<engine::Text> Subject, WriteDate, Contents;
  engine::Ref<engine::ScrollView> Sheet;
  GameObject Inquiry, Reply, FAQ;  // the first child of Reply and of FAQ is the template of their rows
  FIELDS(Subject, (WriteDate, "Date"), Contents, Sheet, Inquiry, Reply, FAQ)

  void onCreated() override;

 private:
  void InitAction(const std::string& data);
  void showEntry(int id);
  void showInquiry(const CustomerContent& inquiry);
};
