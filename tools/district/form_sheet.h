#pragma once
// A form of the sample while it is laid out.
#include <algorithm>

#include "forms/storage/form_document.h"
#include "sample.h"

class FormSheet {
 public:
  // The school's name and the title are above a rule at 78.
  FormSheet(const FormType& type, const School& school, const std::string& title, int left, int right) : form(type) {
    bold({left, 36, right, 56}, school.name).pointSize = 14;
    text({left, 58, 380, 74}, title).pointSize = 11;
    add("Line", {left, 78, right, 79});
  }

  FormItem& add(FormItem item) {
    item.font.faceName = "Arial";
    return form.items.emplace_back(std::move(item));
  }
  FormItem& add(std::string_view kind, const Rect& at, int alignment = AlignedDefault) {
    return add({.kind = std::ranges::find(form.type.kinds, kind, &ItemKind::name)->number,
                .rect = at,
                .alignment = alignment});
  }
  FormItem& text(const Rect& at, std::string words, int alignment = AlignedDefault) {
    return add({.kind = form.type.text, .rect = at, .alignment = alignment, .text = std::move(words)});
  }
  FormItem& bold(const Rect& at, std::string words, int alignment = AlignedDefault) {
    FormItem& item = text(at, std::move(words), alignment);
    item.font.weight = 700;
    return item;
  }
  FormItem& field(const char* label, std::string_view kind, const Rect& at, int labelWidth = 84) {
    bold({at.left, at.top, at.left + labelWidth, at.top + 15}, label);
    return add(kind, {at.left + labelWidth, at.top, at.right, at.bottom});
  }

  bool store(Sample& sample, const School& school, const std::string& name) const {  // names differ by building
    return SqlSucceeded(SqlSave_Templates(sample.errors, form.type.table,
                                          {Fmt("%s %d", name.c_str(), school.number), school.number}, Form_ToXml(form),
                                          false));
  }

  Form form;
};
