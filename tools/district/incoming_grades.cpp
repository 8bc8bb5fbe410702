// The first teachers of each school have sent their third-quarter grades, which wait for the office.
#include "sample.h"
#include "session/terms.h"
#include "sql/names.h"

static bool addIncomingGrades(Sample& sample) {
  constexpr int teachers = 3;
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    const std::string statement =
        "INSERT INTO " + SqlName(names::IncomingGrades) +
        " (Year,Building,TeacherNumber,StuRefNum,StudentRecordNumber,CourseNumber,TermNumber,SectionID,FinalComment,"
        "Final_SubTermGrade1,IsStillInThisClass) SELECT ?,DbBuildingNumber,Teacher,StuRefNum,QELRecordNumber,CourseNum,"
        "TermCode,SectionID,StuRefNum % 4,IF(Grade < 6,'S',ELT(1 + StuRefNum % 5,'A','A-','B+','B','C')),1 FROM " +
        SqlName(names::Students) + " JOIN " + SqlName(names::ScheduleGrades) + " USING (StuRefNum) JOIN " +
        SqlName(names::CourseSections) +
        " ON CourseNum=Courses AND SectionID=Sections WHERE DbBuildingNumber=? AND TermCode=? AND Teacher<=?";
    const Value values[] = {Arg(sample.order.year), Arg(school.number), Arg(Term::Sem2), Arg(teachers)};
    if (!SqlSucceeded(SqlDefaultConnection.run(sample.errors, statement, values))) return false;
  }
  return true;
}

const SampleStep step{"incoming grades", {"schedules"}, addIncomingGrades};
