#pragma once
// Window: students' schedules as printed forms, as reference cards and as a text file.
#include "scheduling/student_forms/form_options.h"

void PrintSchedulesCommand();
void PrintSchedulesFromEditWindow(int recordNumber);  // the dialog opens with this student picked
void ReferenceCardsCommand();

// Every student's classes of the whole year; asks for the file. False: canceled, or the user knows why not.
enum class FormerStudents { Without, With };
bool ExportsMenu_StudentSchedules(FormerStudents = FormerStudents::Without);

namespace scheduling {
enum class Photo { Without, With };
void PrintStudentSchedules(const FormOptions&, Photo = Photo::Without);  // load courses, teachers and study halls first
}  // namespace scheduling
